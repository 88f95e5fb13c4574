using Engine;

public sealed class SixthSenseBuff : BlessBuff
{
    public required float attackBonus;

    /// <summary>A hero who was hit leaves no images for so long.</summary>
    public required float hurtSeconds;
    public required Template afterimage;

    /// <summary>Seen on the hero when a blow meant for it has met an image.</summary>
    public required Template sensed;

    public override IActiveBuffEffect EnterEffect(Player player, BlessInstance instance) =>
        new ActiveSixthSenseEffect(player, instance, this);
}

/// <summary>
/// Where the hero has stood, a black image stays for a moment. An enemy that strikes it makes the hero stronger.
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

    /// <summary>An enemy has struck one of them.</summary>
    public void NotifyZoneHit()
    {
        if (IsHurt || HasEnded)
            return;
        _bonus?.Stop();
        _bonus = Run(Co_SetStat(StatType.Attack, ModifierType.Percent, buff.attackBonus, _buffDuration));
        ObjectPoolManager.Instance.Get(buff.sensed, Hero.Object);
        FlashIcon();
    }

    public void NotifyZoneDespawned(SixthSenseAfterimageZone zone) => _activeZones.Remove(zone);

    void Leave(Character mover, Grid target)
    {
        if (!HasEnded && !IsHurt && Hero.PrevGrid is { } left)
            _activeZones.Add(SixthSenseAfterimageZone.Spawn(this, Hero, left, buff.afterimage));
    }

    /// <summary>A hero who is hit has sensed nothing: he gets no bonus, and the images just fade.</summary>
    void LoseAll()
    {
        _hurtUntil = Hero.Clock.Time + buff.hurtSeconds;
        _bonus?.Stop();
        foreach (SixthSenseAfterimageZone zone in _activeZones)
            zone.Lock();
    }
}
