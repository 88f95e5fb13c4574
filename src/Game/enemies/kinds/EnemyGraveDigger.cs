using Engine;

/// <summary>Can only have a limited number of summoned enemies at the same time.</summary>
public sealed class EnemyGraveDigger : Enemy, ISummoner
{
    public int maxAliveSummons = 2;

    readonly List<Ref<Enemy>> _summoned = [];

    public override bool Initialize(Grid? newGrid)
    {
        _summoned.Clear();
        return base.Initialize(newGrid);
    }

    public bool CanSummonMore() =>
        _summoned.Count(static one => one.Now is { IsDie: false, IsActive: true }) < maxAliveSummons;

    public void RegisterSummon(Enemy summoned) => _summoned.Add(summoned);
}
