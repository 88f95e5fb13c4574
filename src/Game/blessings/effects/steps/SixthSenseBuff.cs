using Engine;

public sealed class SixthSenseBuff : BlessBuff
{
    public required float attackBonus;

    /// <summary>How long the hero leaves no copies behind after he was hit.</summary>
    public required float hurtSeconds;
    public required Template afterimage;

    /// <summary>Shown on the hero when an enemy has hit a copy.</summary>
    public required Template sensed;

    public override IActiveBuffEffect EnterEffect(Player player, BlessInstance instance) =>
        new ActiveSixthSenseEffect(player, instance, this);
}

/// <summary>
/// When the hero moves, a black copy stays behind for a moment. If an enemy attacks it, the hero strikes harder for a
/// while.
/// </summary>
public sealed class ActiveSixthSenseEffect(Player player, BlessInstance instance, SixthSenseBuff buff)
    : BlessingEffect(player, instance)
{
    readonly List<SixthSenseAfterimageZone> _activeZones = [];
    float _buffDuration;
    double _hurtUntil;
    Routine? _bonus;

    bool IsHurt => !Hero.Clock.IsOver(_hurtUntil);

    protected override void Begin()
    {
        Listen(() => Hero.MoveSystem.OnMoveStart += Leave, () => Hero.MoveSystem.OnMoveStart -= Leave);
        OnDamaged(_ => LoseAll());
        AtEnd(() =>
        {
            foreach (SixthSenseAfterimageZone zone in _activeZones.ToArray())
                zone.Despawn();
        });
    }

    protected override void RecalculateStats() => _buffDuration = ValueOf(BlessTag.Time);

    /// <summary>Called when an enemy has hit one of the copies.</summary>
    public void NotifyZoneHit()
    {
        if (IsHurt)
            return;
        _bonus?.Stop();
        _bonus = Run(Co_SetStat(StatType.Attack, ModifierType.Percent, buff.attackBonus, _buffDuration));
        ObjectPoolManager.Instance.Get(buff.sensed, Hero.Object);
        FlashIcon();
    }

    public void NotifyZoneDespawned(SixthSenseAfterimageZone zone) => _activeZones.Remove(zone);

    void Leave(Character mover, Grid target)
    {
        if (!IsHurt && Hero.PrevGrid is { } left)
            _activeZones.Add(SixthSenseAfterimageZone.Spawn(this, Hero, left, buff.afterimage));
    }

    /// <summary>
    /// If the hero himself is hit, he loses the bonus, and the copies that are left can't give him another one.
    /// </summary>
    void LoseAll()
    {
        _hurtUntil = Hero.Clock.Time + buff.hurtSeconds;
        _bonus?.Stop();
        foreach (SixthSenseAfterimageZone zone in _activeZones)
            zone.Lock();
    }
}
