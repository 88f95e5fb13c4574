using System.Numerics;
using Engine;

/// <summary>
/// Draws the hero a second time, above the dark background of a popup and exactly where he stands in the room behind
/// it.
/// </summary>
public sealed class HeroOverDark : Shown
{
    /// <summary>Follows the hero.</summary>
    public required Box place;

    Ref<Player> _hero;
    Ref<Camera> _camera;

    public override void Draw(SpriteList into, in Area area, in Matrix3x2 toList, float alpha)
    {
        if (_hero.Now?.Renderer is not { } hero || _camera.Now is not { } camera)
            return;
        hero.Draw(into, new View(camera.Object.Position + camera.Shift, camera.UnitsPerCell));
    }

    protected override void Enabled()
    {
        (_hero, _camera) = (GameManager.Instance.ActivePlayer, Game.Scenes.Find<Camera>());
        Follow();
    }

    protected override void LateUpdate() => Follow();

    void Follow()
    {
        if (_hero.Now is { } hero && _camera.Now is { } camera)
            place.Shift = camera.ToCanvas(hero.Object.Position) - CanvasFit.Middle;
    }
}
