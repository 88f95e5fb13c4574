using Engine;

/// <summary>Shows that whoever falls fills the karma gauge: his soul flies there.</summary>
public sealed class FreedSouls : Component
{
    public required Template soul;
    public required Box sign;

    protected override void Enabled()
    {
        if (EventManager.Instance is { } events)
            events.OnEnemyDied += Free;
    }

    protected override void Disabled()
    {
        if (EventManager.TryGetInstance(out EventManager? events))
            events.OnEnemyDied -= Free;
    }

    void Free(Enemy fallen)
    {
        if (!fallen.isSummonedEnemy)
            Pool.Get(soul, fallen.Object.Position).Get<SoulFlight>()?.FlyTo(sign);
    }
}
