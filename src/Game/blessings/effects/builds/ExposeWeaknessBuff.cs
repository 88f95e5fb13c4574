using Engine;

public sealed class ExposeWeaknessBuff : BlessBuff
{
    public required float damageBonus;

    /// <summary>Follows an enemy and shows its weak sides.</summary>
    public required Template marker;

    /// <summary>Shown when an enemy is hit on a weak side.</summary>
    public required Template hit;

    public override IActiveBuffEffect EnterEffect(Player player, BlessInstance instance) =>
        new ActiveExposeWeaknessEffect(player, instance, this);
}

/// <summary>Enemies have weak sides, on which normal attacks do more damage. Arrows show them.</summary>
public sealed class ActiveExposeWeaknessEffect(Player player, BlessInstance instance, ExposeWeaknessBuff buff)
    : BlessingEffect(player, instance),
        IUpdatableBuff
{
    const float SyncIntervalSeconds = 0.25f;

    readonly Dictionary<Ref<Enemy>, Weakness> _exposed = [];
    int _directionCount;
    float _syncTimer;

    protected override void Begin()
    {
        OnBeforeHit(Strengthen);
        OnEnemyDied(Cover);
        OnRoomEnter(
            () =>
            {
                CoverAll();
                Expose();
            },
            alsoResumed: true
        );
        EventManager events = EventManager.Instance;
        void Start(Room room)
        {
            if (!HasEnded)
                Expose();
        }
        Listen(() => events.OnRoomStart += Start, () => events.OnRoomStart -= Start);
        Listen(() => events.OnEnemyPreDeath += Cover, () => events.OnEnemyPreDeath -= Cover);
        AtEnd(CoverAll);
    }

    protected override void RecalculateStats()
    {
        _directionCount = CountOf(BlessTag.Scale);
        foreach (Weakness weakness in _exposed.Values)
            Show(weakness);
        Expose();
    }

    public void Update(float deltaTime)
    {
        // While the hero enters a room, no time passes here, but weak sides must show at once.
        _syncTimer += deltaTime;
        if (deltaTime > 0 && _syncTimer < SyncIntervalSeconds)
            return;
        _syncTimer = 0;
        Expose();
    }

    void Expose()
    {
        foreach ((Ref<Enemy> enemy, Weakness weakness) in _exposed)
        {
            if (enemy.Now is not null)
                continue;
            _exposed.Remove(enemy);
            Pool.Return(weakness.Marker.Now);
        }
        if (GameManager.Instance.CurrentRoom is not { IsAlive: true } room)
            return;
        IReadOnlyList<Enemy> all = room.SpawnedEnemies;
        for (int i = 0; i < all.Count; i++)
            if (RoomController.IsEnemyValidCombatTarget(all[i]) && !_exposed.ContainsKey(all[i]))
                Expose(all[i]);
    }

    void Expose(Enemy enemy)
    {
        Direction[] order = [Direction.Up, Direction.Down, Direction.Left, Direction.Right];
        Game.Of<IChance>().Shuffle(order);
        SceneObject marker = Mark(enemy, Pool.Get(buff.marker, enemy.Object.Position));
        marker.Need<EnemyWeaknessMarker>().Fit(enemy);
        var weakness = new Weakness(order, marker);
        _exposed[enemy] = weakness;
        Show(weakness);
    }

    void Show(Weakness weakness) =>
        weakness.Marker.Now?.Need<EnemyWeaknessMarker>().Show(weakness.Order.Take(_directionCount));

    /// <summary>What counts is the direction of the attack, not where the hero stands.</summary>
    void Strengthen(IDamageable? target, AttackInstance attack)
    {
        bool isBlow = Hero.IsNormalAttackData(attack.Data) || Hero.IsHoldChannelBasicAttack(attack.Data);
        if (!isBlow || target is not { IsHittable: true })
            return;
        if (
            EnemyOf(target) is not { } enemy
            || !RoomController.IsEnemyValidCombatTarget(enemy)
            || !_exposed.TryGetValue(enemy, out Weakness? weakness)
        )
            return;
        Direction way = BlessingCardinalDirection.ToDirection(BlessingCardinalDirection.SnapToCardinal(Facing));
        if (!weakness.Order.AsSpan(0, _directionCount).Contains(way))
            return;
        attack.AddOneTimeModifier(new(this, BonusType.PercentDamage, buff.damageBonus));
        Pool.Get(buff.hit, enemy.Object.Position);
        FlashIcon();
    }

    void Cover(Enemy enemy)
    {
        if (_exposed.Remove(enemy, out Weakness? weakness))
            Pool.Return(weakness.Marker.Now);
    }

    void CoverAll()
    {
        foreach (Weakness weakness in _exposed.Values)
            Pool.Return(weakness.Marker.Now);
        _exposed.Clear();
    }

    /// <summary>
    /// The order of sides is drawn once for each enemy. The first ones are weak; a higher grade makes more of them
    /// weak.
    /// </summary>
    sealed record Weakness(Direction[] Order, Ref<SceneObject> Marker);
}
