/// <summary>The combat power of the current hero, as a whole number.</summary>
public static class CombatPowerSnapshots
{
    /// <summary>False if there is no hero.</summary>
    public static bool TryRoundActiveCombatPower(out int rounded)
    {
        rounded = 0;
        if (GameManager.Instance.ActivePlayer?.AttributeSystem is not { } stats)
            return false;
        rounded = Of(stats);
        return true;
    }

    /// <summary>
    /// By how much his power would rise by something that is tried out on his stats, and then taken back.
    /// </summary>
    /// <param name="source">The source of all that is tried out.</param>
    public static int GainOf(AttributeSystem stats, object source, Action trial)
    {
        int before = Of(stats);
        trial();
        int after = Of(stats);
        stats.RemoveAllModifiersFromSource(source, emitDirty: false);
        return after - before;
    }

    static int Of(AttributeSystem stats) => Math.Max(0, (int)MathF.Round(stats.GetStableCombatPower()));
}
