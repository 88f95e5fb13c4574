using Engine;

/// <summary>Lets a giant be seen through while the hero stands behind it, or the player would steer nobody.</summary>
public sealed class SeeThrough : Component
{
    const float Least = 0.5f,
        PerSecond = 5;

    Sprite? _body;

    protected override void Created() => _body = Object.GetInChildren<Figure>();

    protected override void LateUpdate()
    {
        if (_body is not { picture: not null } body)
            return;
        bool hidesHero =
            GameManager.Instance?.ActivePlayer is { IsDie: false } hero
            && hero.Object.Position.Y > Object.Position.Y
            && body.Bounds.Contains(hero.Object.Position);
        float change = Clock.Delta * PerSecond;
        body.dye = body.dye.WithAlpha(Math.Clamp(body.dye.A + (hidesHero ? -change : change), Least, 1));
    }
}
