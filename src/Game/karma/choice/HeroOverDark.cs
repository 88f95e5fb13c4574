using System.Numerics;
using Engine;

/// <summary>Shows the hero once more over a dark screen, just where he stands, and keeps its box there.</summary>
public sealed class HeroOverDark : Shown
{
    Ref<Drawn> _hero;
    Ref<Camera> _camera;
    Box? _box;

    public override void Draw(SpriteList into, in Area area, in Matrix3x2 place, float alpha)
    {
        if (_hero.Now is { } hero && _camera.Now is { } camera) hero.Draw(into, new View(camera.Object.Position + camera.Shift, camera.UnitsPerCell));
    }

    protected override void Enabled()
    {
        (_box, _hero, _camera) = (Object.Get<Box>(), GameManager.InstanceOrNone?.ActivePlayer?.Renderer, Game.Scenes.Find<Camera>());
        Follow();
    }

    protected override void LateUpdate() => Follow();

    void Follow()
    {
        if (_box is not null && _hero.Now is { } hero && _camera.Now is { } camera)
            _box.Shift = camera.ToCanvas(hero.Object.Position) - new Vector2(CanvasFit.Width, CanvasFit.Height) / 2;
    }
}
