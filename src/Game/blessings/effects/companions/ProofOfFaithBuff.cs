/*
 * Strengthens the hero near altars and turns common enemies that he kills there into disciples.
 * Entering a room collects its altars and shows a range visual at each. From then on Update
 * compares the hero's place with _isBuffActive and changes his stats only when the answer flips,
 * while kills are judged by the same nearness test. Leave undoes everything and runs on room exit,
 * at the end of the effect and before each new search, so no altar, visual or bonus is carried
 * from one room into the next.
 */
using Engine;

public sealed class ProofOfFaithBuff : BlessBuff
{
    public required float statBonus;

    /// <summary>How near to an altar the hero must be, in cells.</summary>
    public required int proximityRange;

    /// <summary>Marks these cells around each altar.</summary>
    public required Template rangeVisualPrefab;

    /// <summary>Seen where a disciple rises, and where it goes again.</summary>
    public required Template risePrefab,
        farewellPrefab;
    public required int charmGrade;
    public required float charmDurationSeconds;

    /// <summary>How hard a disciple hits, as a fraction of the hero's attack.</summary>
    public required float attackPowerMultiplier;

    public override IActiveBuffEffect EnterEffect(Player player, BlessInstance instance) =>
        new ActiveProofOfFaithEffect(player, instance, this);
}

/// <summary>Near an altar the hero is stronger, and enemies that he kills there rise again to fight for him.</summary>
public sealed class ActiveProofOfFaithEffect(Player player, BlessInstance instance, ProofOfFaithBuff buff)
    : BlessingEffect(player, instance),
        IUpdatableBuff
{
    readonly List<Alter> _cachedAlters = [];
    readonly List<Ref<SceneObject>> _rangeVisuals = [];
    readonly Disciples _disciples = new(player, buff);
    /// <summary>
    /// Changes only in Strengthen, together with the stats, so it tells whether the bonus is
    /// applied now.
    /// </summary>
    bool _isBuffActive;

    protected override void Begin()
    {
        OnRoomEnter(LookForAlters, alsoResumed: true);
        OnRoomExit(Leave);
        OnEnemyDied(MaybeRaise);
        OnNormalHit(
            (target, _) =>
            {
                // The struck enemy is handed over whether or not it is a disciple; sorting that
                // out is left to Dismiss.
                if (EnemyOf(target) is { } struck)
                    _disciples.Dismiss(struck);
            }
        );
        AtEnd(Leave);
        // Searches at once, so a blessing gained inside a room needs no further room entry. A
        // second search does no harm to the lists, because it starts with Leave.
        LookForAlters();
    }

    protected override void RecalculateStats() { }

    public void Update(float deltaTime)
    {
        _disciples.Check();
        // A dead hero stands on no cell. He may be revived, so the bonus stays as it is.
        if (Hero.ThisGrid is null)
            return;
        bool isNear = IsNearAlter();
        // Update runs again and again, but only a crossing of the border gets past this line.
        // Otherwise the stats would be set and the effect played on every call.
        if (isNear == _isBuffActive)
            return;
        Strengthen(isNear);
        if (!isNear)
            return;
        ObjectPoolManager.Instance.Get<Effect>(
            (int)PlayerEffectType.GetBlessing,
            Hero.Object.Position,
            category: EffectCategory.Player
        );
        FlashIcon();
    }

    void LookForAlters()
    {
        Leave();
        if (GameManager.Instance.CurrentRoom is not { IsAlive: true } room)
            return;
        room.Object.GetAllInChildren(_cachedAlters, alsoInactive: true);
        foreach (Alter altar in _cachedAlters)
        {
            // An altar without a cell gets no visual but stays in _cachedAlters, so IsNearAlter
            // still tests it.
            if (altar.ThisGrid is not { } cell)
                continue;
            SceneObject seen = Pool.Get(buff.rangeVisualPrefab, new(cell.x, cell.y));
            List<TiledSprite> cells = [];
            seen.GetAllInChildren(cells, alsoInactive: true);
            // The range counts to each side of the altar's own cell: a proximityRange of 2 gives 2
            // * 2 + 1 = 5 cells.
            foreach (TiledSprite tiled in cells)
                tiled.size = new(2 * buff.proximityRange + 1);
            _rangeVisuals.Add(seen);
        }
    }

    /// <summary>
    /// May run several times in a row: after the first run the lists are empty and the flag is
    /// false, so only the disciples are asked to go again.
    /// </summary>
    void Leave()
    {
        _cachedAlters.Clear();
        _disciples.ReleaseAll();
        foreach (Ref<SceneObject> seen in _rangeVisuals)
            Pool.Return(seen.Now);
        _rangeVisuals.Clear();
        if (_isBuffActive)
            Strengthen(false);
    }

    bool IsNearAlter()
    {
        foreach (Alter altar in _cachedAlters)
            if (ObjectRangeDetector.Circle(altar.ThisGrid, Hero.ThisGrid, buff.proximityRange))
                return true;
        return false;
    }

    void Strengthen(bool isNear)
    {
        _isBuffActive = isNear;
        SetFightingStats(isNear ? buff.statBonus : 0);
    }

    void MaybeRaise(Enemy fallen)
    {
        bool isCommon = !fallen.IsElite && !fallen.isSummonedEnemy && fallen is not EnemyBoss;
        if (!isCommon || !IsNearAlter() || !IsSlainByHero(fallen))
            return;
        // Cell and kind are read now, because the raising waits for a later step and must not
        // depend on what has become of the fallen enemy by then.
        if (fallen.DieGrid is not { } cell)
            return;
        EnemyType kind = fallen.enemyType;
        NextStep(() =>
        {
            if (_disciples.TryRaise(kind, cell))
                FlashIcon();
        });
    }

    /// <summary>
    /// Only the last blow counts. The search goes up from the attacker, so an object beneath the
    /// hero in the scene counts as him, while an attacker that is gone or no longer alive gives
    /// false.
    /// </summary>
    bool IsSlainByHero(Enemy fallen) =>
        fallen.HealthSystem.LastDamageInfo.Attacker is { IsAlive: true } killer
        && killer.GetInParents<Player>() == Hero;
}
