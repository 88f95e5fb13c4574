using Engine;

/// <summary>Lets the soul of each killed enemy fly into the karma gauge, to show what fills it.</summary>
public sealed class FreedSouls : Component
{
    public required Template soul;
    public required Box sign;

    protected override void Enabled() => EventManager.Instance.OnEnemyDied += Free;

    protected override void Disabled() => EventManager.Instance.OnEnemyDied -= Free;

    void Free(Enemy fallen)
    {
        // The hidden mine has no karma, and hides the gauge.
        if (!fallen.isSummonedEnemy && Object.Need<Group>().alpha > 0)
            Pool.Get(soul, fallen.Object.Position).Need<SoulFlight>().FlyTo(sign);
    }
}
