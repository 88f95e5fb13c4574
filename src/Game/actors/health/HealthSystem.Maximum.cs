/// <summary>What a changed maximum does to the health that is left.</summary>
public partial class HealthSystem
{
    readonly List<Func<int, int>> _currentHpCaps = [];
    int _previousMaxHp;

    /// <summary>The most health that it can have now: the maximum, unless something keeps it lower.</summary>
    public int MostHp => CapFor(MaxHp);

    /// <summary>
    /// Health that was lost because the maximum went down. It may come back when the maximum rises again.
    /// </summary>
    public int BingoClampedHp { get; private set; }

    /// <summary>
    /// While listeners are told of a rise: how much of it is health that comes back, and so no healing.
    /// </summary>
    public int BingoClampRestorationInProgress { get; private set; }

    /// <summary>
    /// Keeps the health below its maximum. The call gets the maximum, and returns the most health that is allowed.
    /// </summary>
    public void RegisterCurrentHpCap(Func<int, int> cap)
    {
        if (_currentHpCaps.Contains(cap))
            return;
        _currentHpCaps.Add(cap);
        BingoClampedHp = 0;
    }

    public void UnregisterCurrentHpCap(Func<int, int> cap)
    {
        if (_currentHpCaps.Remove(cap))
            BingoClampedHp = 0;
    }

    /// <summary>
    /// Lets nothing that has raised the maximum so far count as growth: a saved run gets its bonuses back one by one.
    /// </summary>
    public void SyncMaxHpBaseline()
    {
        if (IsInitialized && !UsesExtendedBossHealth)
            _previousMaxHp = MaxHp;
    }

    void OnMaxHpChanged(float newMax)
    {
        if (UsesExtendedBossHealth)
        {
            RefreshExtendedBossMaximum(preserveRatio: false);
            return;
        }
        int maximum = (int)MathF.Round(newMax),
            before = _previousMaxHp;
        if (maximum > before)
            Grow(before, maximum);
        else if (maximum < before)
            Shrink(maximum);
    }

    void Grow(int from, int to)
    {
        int recovery = BlessingGradeRefreshScope.ConsumeMaxHpRecovery(this, to - from),
            restored = 0;
        _previousMaxHp = to;
        // The dead wait for their revival, not for a stronger body.
        if (CurrentHp < 1)
            return;
        // What was cut off comes back as far as the limit has risen. What heals fills its own part of the growth, or
        // the same health would be given twice.
        if (BlessingGradeRefreshScope.CanRestoreClampedHp(this))
            restored = Math.Min(BingoClampedHp, Math.Max(0, CapFor(to - recovery) - CapFor(from)));
        BingoClampedHp -= restored;
        int before = CurrentHp,
            wasInProgress = BingoClampRestorationInProgress;
        CurrentHp = (int)Math.Min((long)before + restored + recovery, CapFor(to));
        BingoClampRestorationInProgress = Math.Min(restored, Math.Max(0, CurrentHp - before));
        try
        {
            OnHealthChanged?.Invoke(CurrentHp, before, to);
        }
        finally
        {
            BingoClampRestorationInProgress = wasInProgress;
        }
    }

    void Shrink(int to)
    {
        int before = CurrentHp;
        CurrentHp = Math.Min(before, CapFor(to));
        BingoClampedHp =
            CurrentHp > 0 && BlessingGradeRefreshScope.CanRestoreClampedHp(this)
                ? (int)Math.Min(int.MaxValue, (long)before - CurrentHp + BingoClampedHp)
                : 0;
        _previousMaxHp = to;
        OnHealthChanged?.Invoke(CurrentHp, before, to);
        if (before > 0 && CurrentHp < 1)
            Die();
    }

    int CapFor(int maximum)
    {
        int least = maximum;
        foreach (Func<int, int> cap in _currentHpCaps)
            least = Math.Min(least, Math.Clamp(cap(maximum), 0, maximum));
        return least;
    }
}
