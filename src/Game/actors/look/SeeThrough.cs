using Engine;

/// <summary>
/// A giant becomes transparent while it hides the hero, who is then drawn in front of it. Otherwise the player couldn't
/// see whom he steers.
/// </summary>
public sealed class SeeThrough : Component
{
    public float least = 0.65f,
        perSecond = 5;

    Sprite _body = null!; // Set when it is created.
    Ref<Player> _hidden;

    protected override void Created() => _body = Object.Need<Enemy>().Renderer;

    protected override void LateUpdate()
    {
        Player? hidden = HeroBehind(_body);
        if (hidden is not null)
        {
            hidden.Renderer.order = RoomLayers.SeenThrough;
            _hidden = hidden;
        }
        else
            GiveBack();
        float change = Clock.Delta * perSecond;
        _body.dye = _body.dye.WithAlpha(Math.Clamp(_body.dye.A + (hidden is not null ? -change : change), least, 1));
    }

    protected override void Disabled()
    {
        GiveBack();
        _body.dye = _body.dye.WithAlpha(1);
    }

    static Player? HeroBehind(Sprite body) =>
        GameManager.Instance.ActivePlayer is { ThisGrid: { } cell } hero
        && body.order > hero.SortOrder.InRow(cell.y)
        && body.Bounds.Contains(hero.Object.Position)
            ? hero
            : null;

    void GiveBack()
    {
        _hidden.Now?.UpdateSortingOrder();
        _hidden = null;
    }
}
