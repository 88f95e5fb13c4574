/// <summary>The combat power of the current hero, as a whole number.</summary>
public static class CombatPowerSnapshots
{
    /// <summary>False if there is no hero.</summary>
    public static bool TryRoundActiveCombatPower(out int rounded)
    {
        rounded = 0;
        if (GameManager.Instance.ActivePlayer?.AttributeSystem is not { } stats)
            return false;
        rounded = Math.Max(0, (int)MathF.Round(stats.GetStableCombatPower()));
        return true;
    }
}
