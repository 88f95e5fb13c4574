/*
 * Sums the hero's damage to enemies over a sliding window. Count adds each hit to a queue and a
 * running total, and Update drops hits that are too old before it rewrites the text. Both start
 * empty again with each room and whenever the meter goes on or off.
 */
using Engine;
using OutGame.Auth;

/// <summary>
/// For developers: the hero's damage per second in a practice, as an average of the last ten seconds.
/// </summary>
public sealed class DamageMeter : Component
{
    const float WindowSeconds = 10;

    public required Text dpsDisplayer;

    readonly Queue<(double Time, int Amount)> _hits = [];
    long _total;
    /// <summary>
    /// The total last written, null before the first time, so that even a total of 0 gets written
    /// once.
    /// </summary>
    long? _shown;

    static bool IsWanted => GameManager.Instance.IsCharacterPracticeActive && ReleaseChannelGate.AllowCheatMenu();

    public void Reset()
    {
        _hits.Clear();
        _total = 0;
    }

    protected override void Enabled()
    {
        HealthSystem.OnAnyDamageApplied += Count;
        EventManager.Instance.OnRoomStart += RoomStarted;
    }

    protected override void Disabled()
    {
        HealthSystem.OnAnyDamageApplied -= Count;
        EventManager.Instance.OnRoomStart -= RoomStarted;
    }

    protected override void Update()
    {
        if (dpsDisplayer.Object.IsOn != IsWanted)
        {
            dpsDisplayer.Object.IsOn = IsWanted;
            Reset();
        }
        while (_hits.TryPeek(out (double Time, int Amount) oldest) && Clock.IsOver(oldest.Time + WindowSeconds))
            _total -= _hits.Dequeue().Amount;
        if (!dpsDisplayer.Object.IsOn || _shown == _total)
            return;
        _shown = _total;
        // Divides by the whole window even when it has just begun: 500 damage in the first second
        // reads 50.0.
        dpsDisplayer.Value = string.Create(Texts.Writing, $"DPS: {_total / WindowSeconds:0.0}");
    }

    void RoomStarted(Room room) => Reset();

    void Count(HealthSystem target, DamageInfo hit)
    {
        // While the text is off nothing is queued.
        if (
            !dpsDisplayer.Object.IsOn
            || target.Faction != Faction.Enemy
            || hit.Attacker?.GetInParents<Player>() is null
            || hit.Taken < 1
        )
            return;
        _hits.Enqueue((Clock.Time, hit.Taken));
        _total += hit.Taken;
    }
}
