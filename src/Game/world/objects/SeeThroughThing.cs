using Engine;

/// <summary>
/// A thing that reaches over the cells behind it becomes transparent while somebody stands there whose face it hides.
/// </summary>
public sealed class SeeThroughThing : Component
{
    /// <summary>From the middle of a cell up to the face of whoever stands there.</summary>
    const float ToFace = 0.3f;

    public float least = 0.35f,
        perSecond = 5;

    Grid? _stands;
    Vector2Int _first,
        _last;

    GridFeature Thing => field ??= Object.Need<GridFeature>();
    Sprite Body => field ??= Object.NeedInChildren<Sprite>();

    bool HidesSomebody
    {
        get
        {
            if (_stands is null)
                return false;
            for (int y = _first.y; y <= _last.y; y++)
            for (int x = _first.x; x <= _last.x; x++)
                if (GridRepository.Instance.GetGridAt(x, y)?.GridEntity is Character)
                    return true;
            return false;
        }
    }

    protected override void LateUpdate()
    {
        if (_stands != Thing.ThisGrid)
            Measure();
        float change = Clock.Delta * perSecond;
        Body.dye = Body.dye.WithAlpha(Math.Clamp(Body.dye.A + (HidesSomebody ? -change : change), least, 1));
    }

    protected override void Disabled() => Body.dye = Body.dye.WithAlpha(1);

    /// <summary>Once for each place, since most things hide nobody.</summary>
    void Measure()
    {
        _stands = Thing.ThisGrid;
        if (_stands is null)
            return;
        Area look = Body.Bounds;
        _first = new((int)MathF.Ceiling(look.Least.X), _stands.y + 1);
        _last = new((int)MathF.Floor(look.Most.X), (int)MathF.Floor(look.Most.Y - ToFace));
    }
}
