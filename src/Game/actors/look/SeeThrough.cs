using Engine;

/// <summary>
/// A foe becomes transparent while it hides the hero, who is then drawn in front of it. Otherwise the player couldn't
/// see whom he steers.
/// </summary>
public sealed class SeeThrough : Component
{
    public float least = 0.65f,
        perSecond = 5;

    Sprite _body = null!; // Set when it is created.
    Ref<Player> _hidden;
    float _alpha = 1;

    protected override void Created() => _body = Object.Need<Enemy>().Renderer;

    protected override void LateUpdate()
    {
        // While time stands still, a veil may have raised the hero.
        if (Clock.Delta == 0)
            return;
        Player? hidden = HeroBehind();
        if (hidden is not null)
        {
            hidden.Renderer.order = RoomLayers.SeenThrough;
            _hidden = hidden;
        }
        else if (_alpha < 1)
            GiveBack();
        else
            return;
        float change = Clock.Delta * perSecond;
        _alpha = Math.Clamp(_alpha + (hidden is not null ? -change : change), least, 1);
        _body.dye = _body.dye.WithAlpha(_alpha);
    }

    protected override void Disabled()
    {
        GiveBack();
        _alpha = 1;
        _body.dye = _body.dye.WithAlpha(1);
    }

    Player? HeroBehind() =>
        GameManager.Instance.ActivePlayer is { ThisGrid: { } cell } hero
        && _body.order > hero.SortOrder.InRow(cell.y)
        && _body.Bounds.Contains(hero.Object.Position)
            ? hero
            : null;

    void GiveBack()
    {
        _hidden.Now?.UpdateSortingOrder();
        _hidden = null;
    }
}
