using Engine;

/// <summary>Leads only so many of those whom it digs up.</summary>
public sealed class EnemyGraveDigger : Enemy, ISummoner
{
    public int maxAliveSummons = 2;

    readonly List<Ref<Enemy>> _summoned = [];

    public override bool Initialize(Grid? newGrid)
    {
        _summoned.Clear();
        return base.Initialize(newGrid);
    }

    public bool CanSummonMore()
    {
        _summoned.RemoveAll(one => one.Now is not { IsDie: false, IsActive: true });
        return _summoned.Count < maxAliveSummons;
    }

    public void RegisterSummon(Enemy summoned) => _summoned.Add(summoned);
}
