using System.Numerics;
using Engine;

/// <summary>Shows the hero once more over a dark screen, just where he stands.</summary>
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
        // A blink that began before play stopped would last as long as the screen.
        float flash = hero.flash;
        hero.flash = 0;
        hero.Draw(into, new View(camera.Object.Position + camera.Shift, camera.UnitsPerCell));
        hero.flash = flash;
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
            place.Shift = camera.ToCanvas(hero.Object.Position) - new Vector2(CanvasFit.Width, CanvasFit.Height) / 2;
    }
}
