/*
 * Sends swords at random enemies in range, leaves them on the floor where they hit, and makes them
 * ready again on pickup. Update fires, NotifyProjectileEnemyHit turns a flight into an item, and
 * TryRecoverSword ends the cycle. _ammoState decides where each sword is; _flightTokens and
 * _activeDrops only tie its tokens to flying modules and lying items, so they must change along
 * with it. Entering a room starts all three afresh.
 */
using System.Numerics;
using Engine;

public sealed class EgoSwordBuff : BlessBuff
{
    public required AttackData swordAttackData;

    /// <summary>The item that lies on the floor after a flight.</summary>
    public required EgoSwordItem swordDropItem;

    public override IActiveBuffEffect EnterEffect(Player player, BlessInstance instance) =>
        new ActiveEgoSwordEffect(player, instance, this);
}

/// <summary>Swords fly at enemies by themselves, and must be picked up again afterwards.</summary>
public sealed class ActiveEgoSwordEffect(Player player, BlessInstance instance, EgoSwordBuff buff)
    : CompanionEffect(player, instance),
        IUpdatableBuff,
        IEgoSwordOwner,
        IThrowsSwords
{
    const float TargetRange = 30,
        PickupRefireDelay = 0.3f;
    const int FarthestRing = 3;

    readonly EgoSwordAmmoState _ammoState = new();
    /// <summary>
    /// An entry is removed by the module's first reported hit, so further hits of the same sword
    /// lay down nothing.
    /// </summary>
    readonly Dictionary<ModuleExecutor, EgoSwordFlightToken> _flightTokens = [];
    readonly List<Drop> _activeDrops = [];
    float _refireDelay;
    int _maxAmmo;

    /// <summary>Without a Power tag, that of the attack itself.</summary>
    float DamageRate =>
        FindCondition(BlessTag.Power)?.ValueAt(Instance.GetGradeForTag(BlessTag.Power))
        ?? buff.swordAttackData.damageRate;

    protected override void Begin()
    {
        OnRoomEnter(BeginRoom, alsoResumed: true);
        EventManager events = EventManager.Instance;
        // Enemies in a secret room are attacked at once, even right after a pickup.
        Listen(
            () => events.OnSecretRoomEntered += FireAllAvailableSwords,
            () => events.OnSecretRoomEntered -= FireAllAvailableSwords
        );
        AtEnd(() =>
        {
            // Clearing the state first makes every token invalid, so ReturnRetiredDrops then takes
            // all remaining items off the floor.
            _ammoState.Clear();
            _flightTokens.Clear();
            ReturnRetiredDrops();
        });
    }

    protected override void RecalculateStats()
    {
        _maxAmmo = CountOf(BlessTag.Scale);
        // With no swords granted yet, this hands out the first ones without waiting for a room
        // change.
        if (_ammoState.GrantedCount == 0)
            BeginRoom();
        // Must come before ReturnRetiredDrops, which looks for what this retires. With 3 swords, a
        // limit of 2 retires the third if it lies on the floor; a limit of 4 leaves 3 until the
        // next room.
        _ammoState.SetLimit(_maxAmmo);
        ReturnRetiredDrops();
        SyncAmmoState();
    }

    public void Update(float deltaTime)
    {
        if (GameManager.Instance.onTransition)
            return;
        // Waits a moment after a pickup, so that swords that are picked up one after the other fly together.
        _refireDelay -= deltaTime;
        if (_refireDelay <= 0)
            FireAllAvailableSwords();
    }

    public void NotifyProjectileEnemyHit(ModuleExecutor module, Vector3 hitPosition, Enemy? hitEnemy)
    {
        // TryLand also succeeds for a sword above the limit, but retires it. The check for
        // IsGrounded keeps such a sword from leaving an item.
        if (
            !_flightTokens.Remove(module, out EgoSwordFlightToken token)
            || !_ammoState.TryLand(token)
            || !_ammoState.IsGrounded(token)
        )
            return;
        // Without a living room or a cell there, no item can lie down, so the sword is ready again
        // at once instead of being lost.
        if (!TryLayDown(token, hitEnemy?.ThisGrid?.vector3Pos ?? hitPosition, hitPosition))
            _ammoState.TryRecover(token);
        SyncAmmoState();
    }

    public bool TryRecoverSword(EgoSwordFlightToken flight)
    {
        // A token from an earlier room or flight fails here and changes nothing.
        if (!_ammoState.TryRecover(flight))
            return false;
        SyncAmmoState();
        _activeDrops.RemoveAll(drop => drop.Flight == flight);
        // Each pickup restarts the wait: swords taken at 0 and 0.2 seconds both fly at about 0.5.
        _refireDelay = PickupRefireDelay;
        return true;
    }

    /// <summary>All swords are ready again. Those that still lie in the last room can't be recovered.</summary>
    void BeginRoom()
    {
        _activeDrops.Clear();
        _flightTokens.Clear();
        _refireDelay = 0;
        _ammoState.BeginRoom(_maxAmmo);
        SyncAmmoState();
    }

    void FireAllAvailableSwords()
    {
        // Ends because each launch uses up a ready sword. The target is picked anew for each, so
        // swords may spread over several enemies.
        while (_ammoState.UsableAmmoCount > 0 && PickFoe(TargetRange) is { } target)
            FireAt(target);
    }

    void FireAt(Enemy target)
    {
        _ammoState.TryLaunch(out EgoSwordFlightToken token); // Only called while a sword is ready.
        Use(
            buff.swordAttackData,
            sword =>
            {
                sword.behaviorOwner = this;
                _flightTokens[sword] = token;
            },
            ReplaceDamage(buff.swordAttackData, DamageRate),
            new([target])
        );
        SyncAmmoState();
        FlashIcon();
    }

    bool TryLayDown(EgoSwordFlightToken token, Vector3 near, Vector3 from)
    {
        if (
            GameManager.Instance.CurrentRoom is not { IsAlive: true } room
            || GridRepository.Instance.CellAt(near) is not { } middle
        )
            return false;
        EgoSwordItem sword = buff.swordDropItem.Bind(this, token);
        Vector3 place = FreeCells.PickNear(middle, FarthestRing).vector3Pos;
        _activeDrops.Add(new(ItemEntity.Drop(sword, room, place, lootObjectKey: "", from), token));
        return true;
    }

    void ReturnRetiredDrops()
    {
        // Loops over a copy, since the list shrinks on the way.
        foreach (Drop drop in _activeDrops.ToArray())
        {
            if (_ammoState.IsGrounded(drop.Flight))
                continue;
            _activeDrops.Remove(drop);
            drop.Lying.Now?.ReturnToPoolWithoutPickup();
        }
    }

    /// <summary>
    /// Counts ready swords above the limit too, unlike UsableAmmoCount.
    /// </summary>
    void SyncAmmoState() => Instance.customStateValue = _ammoState.ReadyCount;

    readonly record struct Drop(Ref<ItemEntity> Lying, EgoSwordFlightToken Flight);
}
