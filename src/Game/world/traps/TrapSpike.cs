using System.Collections;
using Audio.SFX;
using Engine;

/// <summary>
/// Spikes that come out of the ground and go back in a fixed rhythm, whether somebody is near or not.
/// </summary>
public sealed class TrapSpike : Trap
{
    /// <summary>In seconds of fighting. Spikes side by side with different first waits open and close a path.</summary>
    public float startWaitTime,
        waitTime,
        readyTime,
        attackHitTime;

    public override bool IsHarmless => !IsInCombat;

    public override bool Initialize(Grid? newGrid)
    {
        if (!base.Initialize(newGrid))
            return false;
        Begin();
        return true;
    }

    protected override void Enabled()
    {
        base.Enabled();
        if (ThisGrid is not null)
            Begin();
    }

    protected override void OnTrapTriggeredEnter(Character character) { }

    void Begin()
    {
        if (OwnRoom is { } room)
            Run(Co_Breathe(room.Combat));
    }

    IEnumerator Co_Breathe(CombatClock clock)
    {
        double next = clock.Time + startWaitTime;
        // The same object for all waits, since a room full of spikes would allocate many.
        var isDue = Wait.Until(() => clock.IsOver(next));
        while (true)
        {
            next += waitTime;
            yield return isDue;
            if (IsInCombat)
            {
                Look.Warn();
                next += readyTime;
                while (!clock.IsOver(next))
                {
                    WarnWhoeverStandsHere(next + attackHitTime - clock.Time);
                    yield return null;
                }
            }
            if (IsInCombat)
            {
                Look.Strike();
                Sfx.PlayAt(SfxId.World_SpikeTrap_Emerge, Object.Position);
                next += attackHitTime;
                yield return isDue;
                if (IsInCombat)
                    HitWhoeverStandsHere();
            }
        }
    }
}
