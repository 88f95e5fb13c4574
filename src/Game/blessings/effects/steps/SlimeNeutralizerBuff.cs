/// <summary>
/// Clears slime traps when the hero arrives on a cell that holds one. Dissolve clears the reached
/// cell first and goes on to the square around it only if that found slime.
/// </summary>
public sealed class SlimeNeutralizerBuff : BlessBuff
{
    public override IActiveBuffEffect EnterEffect(Player player, BlessInstance instance) =>
        new ActiveSlimeNeutralizerEffect(player, instance);
}

/// <summary>When the hero steps into slime, it dissolves, together with all slime around it.</summary>
public sealed class ActiveSlimeNeutralizerEffect(Player player, BlessInstance instance)
    : BlessingEffect(player, instance)
{
    /// <summary>
    /// Whole-number division: a count of 3 gives a radius of 1, and so does 2.
    /// </summary>
    int _currentRangeRadius;

    protected override void Begin() => OnArrival(Dissolve);

    protected override void RecalculateStats() => _currentRangeRadius = CountOf(BlessTag.Scale) / 2;

    void Dissolve(Grid reached)
    {
        // Slime that merely lies next to the hero stays.
        if (!Clear(reached))
            return;
        foreach (Grid cell in new CellSquare(reached, _currentRangeRadius))
            Clear(cell);
        Hero.MoveSystem.IsSticky = false;
        FlashIcon();
    }

    static bool Clear(Grid cell)
    {
        // Copied to an array first, so that releasing a trap can't disturb the loop over the
        // cell's covers.
        SlimeTrap[] slime = [.. cell.GridCovers.OfType<SlimeTrap>()];
        foreach (SlimeTrap trap in slime)
            trap.ReleaseToPool();
        return slime.Length > 0;
    }
}
