using Engine;

public sealed class LastJudgmentBuff : BlessBuff
{
    public override IActiveBuffEffect EnterEffect(Player player, BlessInstance instance) =>
        new ActiveLastJudgmentEffect(player, instance);
}

/// <summary>
/// A spirit blocks the first hit in each fight, and the hero is stronger while only one enemy is left.
/// </summary>
public sealed class ActiveLastJudgmentEffect(Player player, BlessInstance instance)
    : BlessingEffect(player, instance),
        IUpdatableBuff
{
    float _duelStatBonusPercent;
    bool _hasRoomGuard,
        _isDuelBuffActive,
        _isRoomActive;
    Ref<SceneObject> _spirit;

    WillOfGuardianAuraView? Spirit => _spirit.Now?.Need<WillOfGuardianAuraView>();
    bool IsDuel => _isRoomActive && GameManager.Instance.CurrentRoom?.GetAliveEnemyCount() == 1;

    protected override void Begin()
    {
        Listen(
            () => Hero.HealthSystem.OnBeforeDamageTaken += Guard,
            () => Hero.HealthSystem.OnBeforeDamageTaken -= Guard
        );
        OnRoomEnter(Enter, alsoResumed: true);
        OnRoomExit(Leave);
        AtEnd(HideSpirit);
        if (GameManager.Instance.CurrentRoom is { IsAlive: true })
            Enter();
    }

    protected override void RecalculateStats()
    {
        _duelStatBonusPercent = ValueOf(BlessTag.Power);
        if (_isDuelBuffActive)
            SetFightingStats(_duelStatBonusPercent);
    }

    /// <summary>Enemies can die, be summoned and rise again, so their number is checked in each step.</summary>
    public void Update(float deltaTime)
    {
        if (IsDuel == _isDuelBuffActive)
            return;
        _isDuelBuffActive = !_isDuelBuffActive;
        SetFightingStats(_isDuelBuffActive ? _duelStatBonusPercent : 0);
        if (_isDuelBuffActive)
            FlashIcon();
        ShowState();
    }

    void Enter()
    {
        _isRoomActive = true;
        _hasRoomGuard = GameManager.Instance.CurrentRoom is { IsAlive: true, IsCleared: false } room && IsFight(room);
        if (Spirit is { } known)
            known.SnapToFollowTarget();
        else
        {
            SceneObject spirit = Put(BlessEffectType.WillOfGuardian, Hero.Object.Position);
            spirit.Need<WillOfGuardianAuraView>().Bind(Hero);
            _spirit = spirit;
        }
        ShowState();
    }

    void Leave()
    {
        _isRoomActive = _hasRoomGuard = false;
        if (_isDuelBuffActive)
            SetFightingStats(0);
        _isDuelBuffActive = false;
        HideSpirit();
    }

    bool Guard(DamageInfo blow)
    {
        if (!_hasRoomGuard)
            return false;
        _hasRoomGuard = false;
        ShowState();
        Hero.HealthSystem.ShowBlock();
        Hero.HealthSystem.NotifyBlocked(blow);
        FlashIcon();
        return true;
    }

    void ShowState() =>
        Spirit?.SetVisualState(
            IsDuel ? WillOfGuardianAuraView.AuraVisualState.Duel
            : _hasRoomGuard ? WillOfGuardianAuraView.AuraVisualState.GuardReady
            : WillOfGuardianAuraView.AuraVisualState.GuardSpent
        );

    void HideSpirit() => Pool.Return(_spirit.Now);

    /// <summary>
    /// Whether the room has enemies, or is of a kind where enemies come later. The one behind the waves only counts
    /// once its boss is there.
    /// </summary>
    static bool IsFight(RoomController room) =>
        room.GetAliveEnemyCount() > 0
        || room is { IsCombatRoomType: true, IsWaveBossRoom: false }
        || room.Type is RoomType.BossExtra or RoomType.HiddenMine or (>= RoomType.Tutorial1 and <= RoomType.Tutorial7);
}
