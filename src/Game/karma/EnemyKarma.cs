using System.Numerics;

/// <summary>
/// How much stronger or weaker karma makes the enemies. Each card has a say of its own, and they add up.
/// </summary>
public sealed class EnemyKarma
{
    const float LeastFactor = 0.1f;

    readonly Dictionary<object, Vector4> _bySource = new(ReferenceEqualityComparer.Instance);
    int _operations;
    bool _isRefreshWanted;

    /// <summary>Of attack, health, attack speed and move speed.</summary>
    public Vector4 Factors { get; set; } = Vector4.One;

    /// <param name="change">Fractions: 0.1 for a tenth more.</param>
    public void Set(object source, Vector4 change)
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

    /// <summary>However much changes in it, the enemies that live are made anew only once, at its end.</summary>
    public void ChangeAsOne(Action change)
    {
        _operations++;
        try
        {
            change();
        }
        finally
        {
            if (--_operations == 0 && _isRefreshWanted)
                RefreshLiving();
        }
    }

    public void RefreshLiving()
    {
        _isRefreshWanted = _operations > 0;
        if (!_isRefreshWanted && GameManager.Instance.CurrentRoom is { IsAlive: true } room)
            room.RefreshEnemyKarmaScaling();
    }

    void Recount()
    {
        Vector4 sum = Vector4.One;
        foreach (Vector4 change in _bySource.Values)
            sum += change;
        Factors = Vector4.Max(sum, new(LeastFactor));
        RefreshLiving();
    }
}
