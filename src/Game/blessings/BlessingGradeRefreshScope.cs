using Engine;

/// <summary>
/// Open while blessings get new grades. It limits how much life the hero gains when his maximum grows; otherwise moving
/// blessings back and forth on the board would heal him again and again.
/// </summary>
public sealed class BlessingGradeRefreshScope : IDisposable
{
    readonly Scopes _scopes;
    readonly BlessingGradeRefreshScope? _parent;
    readonly HealthSystem? _health;
    int _remainingMaxHpRecovery;
    bool _preserveClampedHp = true,
        _isDisposed;

    BlessingGradeRefreshScope(Scopes scopes, HealthSystem? health)
    {
        _scopes = scopes;
        _parent = scopes.Innermost;
        _health = health;
    }

    /// <param name="health">Null applies the scope to everybody.</param>
    public static BlessingGradeRefreshScope Begin(HealthSystem? health)
    {
        Scopes scopes = Game.Own<Scopes>();
        var begun = new BlessingGradeRefreshScope(scopes, health);
        scopes.Innermost = begun;
        return begun;
    }

    public static bool IsRefreshingFor(HealthSystem? health) => Find(health) is not null;

    public static bool CanRestoreClampedHp(HealthSystem? health) => Find(health) is { _preserveClampedHp: true };

    public static void ForbidClampRestoration(HealthSystem? health)
    {
        if (Find(health) is { } scope)
            scope._preserveClampedHp = false;
    }

    /// <summary>
    /// How much of an increase of the maximum may heal. It is deducted from the limit; without a scope everything
    /// heals.
    /// </summary>
    public static int ConsumeMaxHpRecovery(HealthSystem? health, int increase)
    {
        if (Find(health) is not { } scope)
            return increase;
        int healed = Math.Min(increase, scope._remainingMaxHpRecovery);
        scope._remainingMaxHpRecovery -= healed;
        return healed;
    }

    public void SetMaxHpRecoveryLimit(int amount) => _remainingMaxHpRecovery = Math.Max(0, amount);

    public void Dispose()
    {
        if (_isDisposed)
            return;
        _isDisposed = true;
        _scopes.Innermost = _parent;
    }

    static BlessingGradeRefreshScope? Find(HealthSystem? health)
    {
        BlessingGradeRefreshScope? scope = Game.Find<Scopes>()?.Innermost;
        while (scope?._health is { } other && other != health)
            scope = scope._parent;
        return scope;
    }

    sealed class Scopes
    {
        public BlessingGradeRefreshScope? Innermost { get; set; }
    }
}
