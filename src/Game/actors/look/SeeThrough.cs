using Engine;

/// <summary>
/// While a giant hides the hero, it is seen through and he stands before it, or the player would steer nobody.
/// </summary>
public sealed class SeeThrough : Component
{
    const float Least = 0.65f,
        PerSecond = 5;

    /// <summary>Of all bodies. What flies and sparkles lies before them.</summary>
    const int InFront = 10001;

    Sprite? _body;
    Ref<Player> _hidden;

    protected override void Created() => _body = Object.GetInChildren<Figure>();

    protected override void LateUpdate()
    {
        if (_body is not { picture: not null } body)
            return;
        Player? hero = GameManager.Instance.ActivePlayer;
        bool hidesHero =
            hero?.ThisGrid is { } cell
            && body.order > hero.SortOrder.InRow(cell.y)
            && body.Bounds.Contains(hero.Object.Position);
        if (hidesHero && hero is not null)
        {
            hero.Renderer.order = InFront;
            _hidden = hero;
        }
        else
            GiveBack();
        float change = Clock.Delta * PerSecond;
        body.dye = body.dye.WithAlpha(Math.Clamp(body.dye.A + (hidesHero ? -change : change), Least, 1));
    }

    protected override void Disabled()
    {
        GiveBack();
        if (_body is { IsAlive: true } body)
            body.dye = body.dye.WithAlpha(1);
    }

    void GiveBack()
    {
        _hidden.Now?.UpdateSortingOrder();
        _hidden = null;
    }
}
