/// <summary>How much stronger or weaker karma makes the enemies. The changes of all cards add up.</summary>
public sealed class EnemyKarma
{
    public const float LeastFactor = 0.1f;

    readonly Dictionary<object, EnemyFactors> _bySource = new(ReferenceEqualityComparer.Instance);

    /// <summary>How many calls of <see cref="ChangeAsOne"/> are running inside one another.</summary>
    int _operations;

    /// <summary>Something has changed during such a call, so the living enemies must be scaled at its end.</summary>
    bool _isRefreshWanted;

    public EnemyFactors Factors { get; set; } = EnemyFactors.One;

    /// <param name="change">Fractions: 0.1 for a tenth more.</param>
    public void Set(object source, EnemyFactors change)
    {
        _bySource[source] = change;
        Recount();
    }

    public void Remove(object source)
    {
        if (_bySource.Remove(source))
            Recount();
    }

    public void Clear()
    {
        _bySource.Clear();
        Recount();
    }

    /// <summary>Scales the living enemies only once, at its end, however much the given call changes.</summary>
    public void ChangeAsOne(Action change)
    {
        _operations++;
        try
        {
            change();
        }
        finally
        {
            _operations--;
            if (_operations == 0 && _isRefreshWanted)
                RefreshLiving();
        }
    }

    void RefreshLiving()
    {
        _isRefreshWanted = _operations > 0;
        if (!_isRefreshWanted && GameManager.Instance.CurrentRoom is { IsAlive: true } room)
            room.RefreshEnemyKarmaScaling();
    }

    void Recount()
    {
        EnemyFactors sum = EnemyFactors.One;
        foreach (EnemyFactors change in _bySource.Values)
            sum += change;
        Factors = sum.AtLeast(LeastFactor);
        RefreshLiving();
    }
}
