/*
 * Grows roses on given cells around a middle and keeps a reference to each until Wither or Remove
 * takes them all away. Both go through Clear, which frees the cells first and leaves only the
 * disappearance to its caller: shrinking for 0.3 seconds, or going at once.
 */
using Engine;

/// <summary>Roses that grow around a boss. However they disappear, their cells are free at once.</summary>
sealed class RoseHedge(Enemy owner)
{
    const float GrowSeconds = 0.35f,
        WitherSeconds = 0.3f;

    readonly List<Ref<GridFeature>> _roses = [];
    RoomController? _room;

    public void Grow(Template rose, Grid middle, IEnumerable<Vector2Int> offsets)
    {
        using var growing = new Summoning(owner, 1, nameof(RoseHedge));
        _room = growing.Room;
        foreach (Vector2Int offset in offsets)
        {
            // Cells that don't exist or aren't free are skipped, so fewer roses than offsets may
            // grow.
            if (
                GridRepository.Instance.GetGridAt(middle.pos + offset) is not { IsFree: true } cell
                || growing.Place(rose, cell) is not GridFeature grown
            )
                continue;
            _roses.Add(grown);
            grown.Object.LocalScale = default;
            grown.Object.ScaleTo(1, GrowSeconds).With(Ease.OutBack);
        }
    }

    public void Wither() =>
        Clear(rose =>
            rose.Object.ScaleTo(0, WitherSeconds).With(Ease.InBack).OnCompleted(() => Pool.Return(rose.Object))
        );

    public void Remove() => Clear(static rose => Pool.Return(rose.Object));

    void Clear(Action<GridFeature> putAway)
    {
        foreach (Ref<GridFeature> one in _roses)
        {
            if (one.Now is not { } rose)
                continue;
            // The rose may still be growing, and that tween would work against the shrinking one.
            rose.Game.Tweens.Kill(rose.Object);
            rose.GridClear();
            _room?.UnregisterGridFeature(rose);
            putAway(rose);
        }
        _roses.Clear();
    }
}
