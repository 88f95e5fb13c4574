/// <summary>
/// The combat power that is recommended somewhere, beside the hero's own. It keeps nobody out: he may try all the same.
/// </summary>
readonly struct PowerCheck
{
    public PowerCheck(int needed)
    {
        Needed = CombatPowerDisplayFormat.Format(needed);
        if (!CombatPowerSnapshots.TryRoundActiveCombatPower(out int own))
            return;
        Own = CombatPowerDisplayFormat.Format(own);
        IsTooWeak = own < needed;
    }

    public string Needed { get; }

    /// <summary>Null when there is no hero.</summary>
    public string? Own { get; }
    public bool IsTooWeak { get; }
}
