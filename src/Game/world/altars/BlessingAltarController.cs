using System.Collections;
using Audio.SFX;
using Engine;

/// <summary>
/// An altar wakes when its room is cleared, lifts its blessing towards whoever comes near, and gives it to the hero who
/// touches it. He lays it on the board; then the altar falls apart.
/// </summary>
public class BlessingAltarController : Component, IRoomEntrySyncListener
{
    const int ShowRange = 3,
        LobbyFloor = 1;
    const float ReadySeconds = 1.5f,
        CollapseSeconds = 1;

    /// <summary>What it may offer.</summary>
    public LootTableID blessingLootTable = LootTableID.Altar_Blessing_Pool;

    /// <summary>From how many cells away the sign rises and the words appear.</summary>
    public int proximityRange = 3;

    /// <summary>The first one below the altar, unless the file names another.</summary>
    public Animator? altarAnimator;

    public float focusIconLift = 0.25f,
        focusTweenDuration = 0.25f,
        triggerIconLift = 0.5f,
        triggerFadeDuration = 0.35f;

    /// <summary>Real seconds after a taking has begun in which there is no other.</summary>
    public float postInteractDeadZoneDuration = 1.1f;

    public bool adjustCameraOnFocus = true;
    public float focusZoomFactor = 0.85f,
        cameraTweenDuration = 0.3f;

    AltarOffer? _offer;
    AltarFocus? _focus;
    RoomController? _room;
    AlterState _state;

    /// <summary>
    /// Where somebody stood who touched it while its blessing was still rising. If he waits there, he gets it.
    /// </summary>
    Grid? _waitsOn;

    double _readyAt,
        _deadUntil;
    long _enteredInStep = -1;
    int _waveRevision = -1;
    bool _isInteracting,
        _isDrawnFromUnlocks;
    IChance? _chance;

    /// <summary>The offer was taken, now or before the game was closed.</summary>
    public bool HasConsumedBlessing { get; private set; }

    public bool IsInteractable =>
        _state == AlterState.OnIdle
        && !_isInteracting
        && !HasConsumedBlessing
        && Offer.Blessing is not null
        && Clock.IsOver(_readyAt)
        && Clock.IsRealOver(_deadUntil)
        && IsOpenBetweenWaves;

    public bool HasDirectionGuideTarget => !HasConsumedBlessing && Offer.Blessing is not null && IsOpenBetweenWaves;
    public Grid? GuideGrid => View.ThisGrid;

    /// <summary>Nobody fights around it any more, and its blessing is still there.</summary>
    internal bool IsCalling => _state != AlterState.Inactive && !_isInteracting && !HasConsumedBlessing;

    /// <summary>The one that it stands in; one that stands nowhere belongs to the room in play.</summary>
    internal RoomController? Room => Object.GetInParents<RoomController>(alsoInactive: true) ?? _room;

    internal static bool IsCamp => SaveLoadDataManager.Instance.CurrentStage == StageType.Camp;

    /// <summary>That of the lobby, once in each cycle of the camp.</summary>
    bool IsOpenInCamp =>
        IsCamp
        && Room?.roomData?.roomType == RoomType.Lobby
        && SaveLoadDataManager.Instance.Progress
            is { currentFloorInStage: LobbyFloor, campTempleBlessingConsumedThisCycle: false };

    /// <summary>Where foes come in waves, each wave is followed by a choice among altars.</summary>
    internal WaveModeManager? Waves =>
        Room?.roomData?.roomType == RoomType.TrialOfBlasphemer ? WaveModeManager.Instance : null;

    bool IsOpenBetweenWaves =>
        Waves is not { } waves || waves.IsBlessingChoiceAvailable(Room) || waves.IsSelectedBlessing(this);

    bool IsRoomClear =>
        IsCamp || Room is { } room && (!room.IsCombatRoomType || room.IsCleared && room.GetAliveEnemyCount() == 0);

    AltarOffer Offer => _offer ??= new(this);
    AltarFocus Focus => _focus ??= new(this, View);
    Alter View => Object.Need<Alter>();

    static Player? Hero => GameManager.Instance.ActivePlayer;

    public void HandleRoomEntered(RoomController enteredRoomController, Room room)
    {
        Bind(enteredRoomController);
        RoomEntered(room);
    }

    /// <summary>Bosses have left something since the camp was built.</summary>
    public void RefreshCampBossBlessingOffer()
    {
        if (!IsOpenInCamp || _isInteracting)
            return;
        Sleep();
        Prepare();
    }

    /// <summary>Null when there is nothing left to offer.</summary>
    public virtual Item? DetermineBlessing(out bool isFixed, out BlessTag fixedTag)
    {
        (isFixed, fixedTag, _isDrawnFromUnlocks) = (false, BlessTag.Power, false);
        var draw = new AltarDraw(
            _chance ?? Game.Of<IChance>(),
            DataManager.Instance.LootDB.GetLootTable(blessingLootTable)
        );
        if (!IsOpenInCamp)
            return draw.Available();
        if (draw.Waiting(SaveLoadDataManager.Instance.CampPriorities.Waiting) is not { } waiting)
            return draw.HighTier() ?? draw.Available();
        _isDrawnFromUnlocks = true;
        return waiting;
    }

    /// <summary>Null when all blessings of the room are taken.</summary>
    public static BlessingAltarController? FindUnused(RoomController room)
    {
        var altars = new List<BlessingAltarController>();
        room.Object.GetAllInChildren(altars, alsoInactive: true);
        return altars.Find(altar => altar.HasDirectionGuideTarget);
    }

    public void Interact(Player player)
    {
        _waitsOn = _state == AlterState.OnIdle && !_isInteracting && !Clock.IsOver(_readyAt) ? player.ThisGrid : null;
        if (IsCamp && !_isInteracting && SaveLoadDataManager.Instance.Progress.campTempleBlessingConsumedThisCycle)
            Refuse("UI_Statue_Spent");
        if (!IsRoomClear && HasDirectionGuideTarget)
            Refuse("UI_Foes_First");
        if (IsInteractable && Offer.Blessing is { } blessing && Waves?.TrySelectBlessing(this) != false)
            Run(Co_Take(player, blessing));
    }

    public void PlaySpawnSound() => Play(SfxId.Blessing_Spawn);

    public void PlayActivateSound() => Play(SfxId.Blessing_Activate);

    public void PlayTriggerSound() => Play(SfxId.Blessing_Trigger);

    public void PlayFocusSound() => Play(SfxId.Blessing_FloatAway);

    public void PlayCollapseSound() => Play(SfxId.Blessing_AltarCollapse);

    public void PlayRebuildSound()
    {
        // The camp's stands before anybody comes.
        if (!IsCamp)
            Play(SfxId.Blessing_AltarRebuild);
    }

    protected override void Created() => altarAnimator ??= Object.GetInChildren<Animator>(alsoInactive: true);

    protected override void Enabled()
    {
        EventManager events = EventManager.Instance;
        events.OnRoomEnter += RoomEntered;
        events.OnRoomExit += RoomLeft;
    }

    protected override void Started()
    {
        Bind(Room ?? GameManager.Instance.CurrentRoom);
        if (_enteredInStep < 0)
            Prepare();
    }

    protected override void Update()
    {
        if (Waves is { } waves)
            FollowWaves(waves);
        if (
            _state == AlterState.Inactive
            || _isInteracting
            || Hero?.ThisGrid is not { } hero
            || GuideGrid is not { } own
        )
            return;
        int wide = Math.Abs(hero.x - own.x),
            high = Math.Abs(hero.y - own.y),
            away = Math.Max(wide, high);
        if (_state == AlterState.OffIdle && away <= ShowRange)
            ShowBlessing();
        else if (_state == AlterState.OnIdle && Offer.Blessing is { } blessing)
            Focus.Follow(
                blessing,
                isNear: away <= proximityRange,
                Math.Min(wide, high) == 0 && away <= proximityRange ? blessing.BaseData : null
            );
        if (_waitsOn is null)
            return;
        if (hero != _waitsOn)
            _waitsOn = null;
        else if (IsInteractable && Hero is { } waiting)
            Interact(waiting);
    }

    protected override void Disabled()
    {
        Sleep();
        Focus.ComeBack(0);
        Offer.GiveUp();
        if (_room is not null)
            _room.onRoomCleared -= Wake;
        _room = null;
        EventManager events = EventManager.Instance;
        events.OnRoomEnter -= RoomEntered;
        events.OnRoomExit -= RoomLeft;
    }

    /// <param name="onlyTag">What it must come with; null for what chance gives it.</param>
    internal Bless? Determine(IChance chance, out BlessTag? onlyTag, out bool isFromUnlocks)
    {
        (_chance, _isDrawnFromUnlocks) = (chance, false);
        try
        {
            var drawn = DetermineBlessing(out bool isFixed, out BlessTag fixedTag) as Bless;
            (onlyTag, isFromUnlocks) = (isFixed ? fixedTag : null, _isDrawnFromUnlocks);
            // One that always gives the same speaks only to those who come to it.
            if (isFixed)
                proximityRange = 1;
            return drawn;
        }
        finally
        {
            _chance = null;
        }
    }

    void Bind(RoomController? room)
    {
        if (room is null || room == _room)
            return;
        if (_room is not null)
            _room.onRoomCleared -= Wake;
        _room = room;
        room.onRoomCleared += Wake;
    }

    void RoomEntered(Room room)
    {
        if (Room?.roomData != room || _enteredInStep == Clock.Step)
            return;
        _enteredInStep = Clock.Step;
        Prepare();
    }

    void RoomLeft(Room room)
    {
        if (Room?.roomData == room)
            Offer.GiveUp();
    }

    void Prepare()
    {
        Sleep();
        _deadUntil = 0;
        if (Waves is not null)
            return;
        bool isKnown = false;
        if (IsCamp && !IsOpenInCamp)
            Offer.Clear();
        else if (!(isKnown = Offer.TryRestore()))
            Offer.Draw();
        HasConsumedBlessing = isKnown && Offer.Blessing is null;
        if (IsRoomClear)
            Wake();
    }

    void FollowWaves(WaveModeManager waves)
    {
        if (_isInteracting)
            return;
        if (waves.HasBlessingOffersFor(Room) && _waveRevision != waves.BlessingOfferRevision)
        {
            _waveRevision = waves.BlessingOfferRevision;
            Sleep();
            Offer.GiveUp();
            Offer.Draw();
            HasConsumedBlessing = false;
        }
        if (!IsOpenBetweenWaves && _state != AlterState.Inactive)
            Sleep();
        else if (IsOpenBetweenWaves)
            Wake();
    }

    void Wake()
    {
        if (_state != AlterState.Inactive || Offer.Blessing is null)
            return;
        _state = AlterState.OffIdle;
        altarAnimator?.SetBool("Interactive", true);
        if (IsCamp || Waves is not null)
            ShowBlessing();
    }

    void ShowBlessing()
    {
        if (Offer.Blessing is not { } blessing)
            return;
        _state = AlterState.OnIdle;
        _readyAt = Clock.Time + ReadySeconds;
        altarAnimator?.SetBool("Start", true);
        Focus.Show(blessing.BaseData);
    }

    void Sleep()
    {
        (_state, _isInteracting, _waitsOn) = (AlterState.Inactive, false, null);
        Focus.Leave();
        Focus.Hide();
        if (altarAnimator is not { IsActive: true } animator)
            return;
        foreach (string flag in (ReadOnlySpan<string>)["Interactive", "Start", "isGet"])
            animator.SetBool(flag, false);
    }

    IEnumerator Co_Take(Player hero, BlessInstance blessing)
    {
        (_isInteracting, _deadUntil) = (true, Clock.RealTime + postInteractDeadZoneDuration);
        AltarLesson? lesson = AltarLesson.Begin(hero, blessing);
        GameManager game = GameManager.Instance;
        game.StopPlay(this);
        try
        {
            Focus.Sink();
            HasConsumedBlessing = true;
            Remember(blessing.BaseData);
            PlayTriggerSound();
            yield return Focus.Ascend();
            PlayActivateSound();
            Focus.Hide();
            if (lesson is not null)
                yield return lesson.Co_Introduce();
        }
        finally
        {
            game.ResumePlay(this);
        }
        Lay(PopupCanvasManager.Instance.blessBingoPopupController, hero, blessing, lesson);
        Focus.ComeBack(cameraTweenDuration);
    }

    static void Remember(Bless blessing)
    {
        SaveLoadDataManager save = SaveLoadDataManager.Instance;
        if (!IsCamp && RunSessionReportBuffer.HasAnyActive)
        {
            RunSessionReportBuffer.RecordSelectedBless(blessing.itemID);
            RunSessionReportBuffer.PersistNow();
        }
        if (!blessing.IsBossBlessing)
            save.QueueBlessingDiscoveredAtNextCheckpoint(blessing.itemID);
        if (
            !IsCamp
            && StageManager.Instance.TryGetActiveCharacterOfferPool(
                GameManager.Instance.currentPlayerType,
                out StageCharacterOfferPool? pool
            )
            && pool.blessingPool.Contains(blessing)
        )
            KarmaManager.Instance.GrantBlessUnlockFromStageOfferPool(blessing.itemID);
        save.SaveRuntimeCheckpointAtGateway(immediate: true);
    }

    void Lay(BlessBingoPopupController board, Player hero, BlessInstance blessing, AltarLesson? lesson)
    {
        lesson?.PrepareBoard();
        if (IsCamp)
            BingoManager.Instance.Curses.EnsureCursedSlotsInitializedIfEmpty(
                BoardCurses.UsualNumber,
                notifyBoardUpdated: true
            );
        board.Give(hero, blessing, laid: Offer.ToResolve(), ended: isLaid =>
        {
            lesson?.BoardClosed(isLaid);
            // The hero may have been taken elsewhere, and the altar with its room.
            if (!IsActive || !_isInteracting)
                return;
            if (!isLaid)
                TakeBack();
            else if (Waves is null)
                Run(Co_Collapse());
            // It has drawn the next one by then.
            else
                _isInteracting = false;
        });
        lesson?.BoardOpened();
    }

    void TakeBack()
    {
        (_isInteracting, HasConsumedBlessing) = (false, false);
        ShowBlessing();
    }

    IEnumerator Co_Collapse()
    {
        Offer.Clear();
        altarAnimator?.SetBool("isGet", true);
        yield return Wait.RealSeconds(CollapseSeconds);
        PlayCollapseSound();
        Sleep();
    }

    void Refuse(string why)
    {
        Play(SfxId.UI_Error);
        InGameMessageManager.Instance.ShowLocalizedMessage(why, Object, InGameMessageManager.Warning);
    }

    void Play(SfxId sound) => Sfx.PlayAt(sound, Object.Position);
}

public enum AlterState
{
    Inactive = 0,

    /// <summary>Awake, and waits for somebody to come near.</summary>
    OffIdle = 1,

    /// <summary>Its blessing can be seen and taken.</summary>
    OnIdle = 2,
}
