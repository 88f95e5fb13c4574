/// <summary>Of some cells around the caster, the one whose column is nearest to the hero.</summary>
public sealed class PotrakenTargetingModule : BaseTargetingModule
{
    /// <summary>
    /// Offsets from the caster's cell. Their order matters, because the earlier one wins when two
    /// columns are equally near.
    /// </summary>
    public Vector2Int[] candidates = [new(-2, -1), new(-1, -1), new(0, -1), new(1, -1), new(2, -1)];

    public override TargetingResult? FindTargets(TargetingContext context)
    {
        // The empty array is ruled out here because the search below starts from candidates[0].
        if (
            CellOf(context.caster) is not { } own
            || GameManager.Instance.ActivePlayer?.ThisGrid is not { } hero
            || candidates.Length == 0
        )
            return null;
        Vector2Int nearest = candidates[0];
        // Only columns are compared, not rows. With the caster at x = 4 and the hero at x = 9, the
        // default offsets are 7, 6, 5, 4 and 3 columns away, so (2, -1) wins.
        foreach (Vector2Int one in candidates)
            if (Math.Abs(hero.x - own.x - one.x) < Math.Abs(hero.x - own.x - nearest.x))
                nearest = one;
        // The map is asked only about the winner. If it has no cell there, the result is null,
        // even if another candidate would have one.
        return CellAt(own, nearest) is { } cell ? new([cell.vector3Pos]) : null;
    }
}
