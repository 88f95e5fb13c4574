using Audio.SFX;
using Engine;

/// <summary>
/// An altar wakes when its room is cleared, and raises its blessing when the hero comes near. If he touches it, he gets
/// the blessing and places it on his board; then the altar falls apart. This class wakes the altar and puts it to
/// sleep.
/// <see cref="AltarOffer"/> knows which blessing it has, <see cref="AltarAccess"/> whether it may be taken now,
/// <see cref="AltarFocus"/> shows it, and <see cref="AltarTaking"/> hands it over.
/// </summary>
public class BlessingAltarController : Component, IRoomEntrySyncListener
{
    const int ShowRange = 3;
    const float ReadySeconds = 1.5f;

    /// <summary>The blessings that the altar may offer.</summary>
    public LootTableID blessingLootTable = LootTableID.Altar_Blessing_Pool;

    /// <summary>
    /// From 0 to 1: how often the camp offers a blessing of the highest tier rather than one of the second.
    /// </summary>
    public float highestTierChance = 0.5f;

    /// <summary>From how many cells away the blessing's icon rises and the text about it appears.</summary>
    public int proximityRange = 3;

    /// <summary>The first one below the altar, unless the file names another.</summary>
    public Animator? altarAnimator;

    public float focusIconLift = 0.25f,
        focusTweenDuration = 0.25f,
        triggerIconLift = 0.5f,
        triggerFadeDuration = 0.35f;

    /// <summary>Real seconds after a touch in which the altar ignores further ones.</summary>
    public float postInteractDeadZoneDuration = 1.1f;

    public bool adjustCameraOnFocus = true;
    public float focusZoomFactor = 0.85f,
        cameraTweenDuration = 0.3f;

    RoomController? _room;
    AlterState _state;

    /// <summary>
    /// Where the hero stood when he touched the altar too early. If he waits there until the blessing has risen, he
    /// gets it.
    /// </summary>
    Grid? _waitsOn;

    /// <summary>When the blessing has risen, so that it can be taken.</summary>
    double _readyAt;

    /// <summary>
    /// The altar is told of the hero's arrival in two ways. The second one, in the same step, is ignored.
    /// </summary>
    long? _enteredInStep;

    /// <summary>
    /// The wave mode numbers its choices of blessings. This is the one for which the altar has drawn.
    /// </summary>
    int? _waveRevision;

    /// <summary>
    /// Set while <see cref="Determine"/> runs: the parameters of <see cref="DetermineBlessing"/> can't change, so it
    /// finds its draw here.
    /// </summary>
    AltarDraw? _draw;

    /// <summary>The hero for whom the altar has drawn; null before it did.</summary>
    PlayerType? _drawnFor;

    /// <summary>The offer was taken, now or before the game was closed.</summary>
    public bool HasConsumedBlessing => Taking.IsTaken;

    public bool IsInteractable =>
        _state == AlterState.OnIdle && Taking.CanBegin && Clock.IsOver(_readyAt) && Access.IsOpenBetweenWaves;

    public bool HasDirectionGuideTarget =>
        !HasConsumedBlessing && Offer.Blessing is not null && Access.IsOpenBetweenWaves;
    public Grid? GuideGrid => View.ThisGrid;

    /// <summary>The fight around the altar is over, and its blessing is still there.</summary>
    internal bool IsCalling => _state != AlterState.Inactive && !HasConsumedBlessing;

    /// <summary>The hero has touched the altar too early, and still doesn't have its blessing.</summary>
    public bool WasTouchedInVain { get; private set; }

    /// <summary>The hero stays where he has touched it too early, and needn't do so again.</summary>
    internal bool OpensByItself => _waitsOn is not null;

    /// <summary>The room in which the altar stands. An altar that stands in none belongs to the room in play.</summary>
    internal RoomController? Room => Object.GetInParents<RoomController>(alsoInactive: true) ?? _room;

    /// <summary>Chance decides the sign of what the altar offers.</summary>
    internal virtual bool DrawsSign => true;

    internal static bool IsCamp => SaveLoadDataManager.Instance.CurrentStage == StageType.Camp;

    internal Animator Animator => field ??= altarAnimator ?? Object.NeedInChildren<Animator>();

    /// <summary>Null outside the wave mode. There the hero may choose one of several altars after each wave.</summary>
    internal WaveModeManager? Waves => Room?.Type == RoomType.TrialOfBlasphemer ? WaveModeManager.Instance : null;

    AltarAccess Access => field ??= new(this, Taking);
    AltarOffer Offer => field ??= new(this);
    AltarFocus Focus => field ??= new(this, View);
    AltarTaking Taking => field ??= new(this, Offer, Focus);
    Alter View => field ??= Object.Need<Alter>();

    static Player? Hero => GameManager.Instance.ActivePlayer;

    public void HandleRoomEntered(RoomController enteredRoomController, Room room)
    {
        Bind(enteredRoomController);
        RoomEntered(room);
    }

    /// <summary>Draws again, since bosses have left new blessings after the camp was built.</summary>
    public void RefreshCampBossBlessingOffer()
    {
        if (!Access.IsOpenInCamp || Taking.IsUnderWay)
            return;
        Prepare();
    }

    /// <summary>Null when there is nothing left to offer.</summary>
    public virtual Item? DetermineBlessing(out bool isFixed, out BlessTag fixedTag)
    {
        isFixed = false;
        fixedTag = BlessTag.Power;
        AltarDraw draw = _draw ?? CreateDraw(Game.Of<IChance>());
        return Access.IsOpenInCamp
            ? draw.ForCamp(SaveLoadDataManager.Instance.CampPriorities, highestTierChance)
            : draw.Available();
    }

    /// <summary>Null when all blessings of the room are taken.</summary>
    public static BlessingAltarController? FindUnused(RoomController room)
    {
        var altars = new List<BlessingAltarController>();
        room.Object.GetAllInChildren(altars, alsoInactive: true);
        return altars.Find(static altar => altar.HasDirectionGuideTarget);
    }

    public void Interact(Player player)
    {
        bool isRising = _state == AlterState.OnIdle && !Clock.IsOver(_readyAt);
        _waitsOn = isRising ? player.ThisGrid : null;
        WasTouchedInVain |= isRising;
        Access.TellWhyNot();
        if (!IsInteractable || Offer.Blessing is not { } blessing)
            return;
        WasTouchedInVain = false;
        Waves?.TrySelectBlessing(this);
        Run(Taking.Co_Take(player, blessing));
    }

    public void PlaySpawnSound() => Play(SfxId.Blessing_Spawn);

    public void PlayActivateSound() => Play(SfxId.Blessing_Activate);

    public void PlayTriggerSound() => Play(SfxId.Blessing_Trigger);

    public void PlayFocusSound() => Play(SfxId.Blessing_FloatAway);

    public void PlayCollapseSound() => Play(SfxId.Blessing_AltarCollapse);

    public void PlayRebuildSound()
    {
        // The camp's altar stands before anybody comes.
        if (!IsCamp)
            Play(SfxId.Blessing_AltarRebuild);
    }

    internal void ShowBlessing(BlessInstance blessing)
    {
        _state = AlterState.OnIdle;
        _readyAt = Clock.Time + ReadySeconds;
        Animator.SetBool("Start", true);
        Focus.Show(blessing.BaseData);
    }

    internal void Sleep()
    {
        _state = AlterState.Inactive;
        _waitsOn = null;
        WasTouchedInVain = false;
        Taking.Stop();
        Focus.ComeBack(cameraTweenDuration);
        Focus.Hide();
        foreach (string flag in (ReadOnlySpan<string>)["Interactive", "Start", "isGet"])
            Animator.SetBool(flag, false);
    }

    protected override void Enabled()
    {
        EventManager events = EventManager.Instance;
        events.OnRoomEnter += RoomEntered;
        events.OnRoomExit += RoomLeft;
        events.OnPlayerSpawned += HeroCame;
    }

    protected override void Started()
    {
        Bind(Room ?? GameManager.Instance.CurrentRoom);
        if (_enteredInStep is null)
            Prepare();
    }

    protected override void Update()
    {
        if (Waves is { } waves)
            FollowWaves(waves);
        if (
            _state == AlterState.Inactive
            || Taking.IsUnderWay
            || Offer.Blessing is not { } blessing
            || Hero?.ThisGrid is not { } heroCell
            || GuideGrid is not { } ownCell
        )
            return;
        int away = Math.Max(Math.Abs(heroCell.x - ownCell.x), Math.Abs(heroCell.y - ownCell.y));
        bool isNear = away <= proximityRange,
            isInLine = heroCell.x == ownCell.x || heroCell.y == ownCell.y;
        if (_state == AlterState.OffIdle && away <= ShowRange)
            ShowBlessing(blessing);
        else if (_state == AlterState.OnIdle)
            Focus.Follow(blessing, isNear, isExplained: isNear && isInLine);
        if (_waitsOn is null)
            return;
        if (heroCell != _waitsOn)
            _waitsOn = null;
        else if (IsInteractable)
            Interact(Hero);
    }

    protected override void Disabled()
    {
        // The camera returns at once. Sleep alone would let it take its time.
        Focus.ComeBack(0);
        Sleep();
        Offer.GiveUp();
        if (_room is not null)
            _room.onRoomCleared -= Wake;
        _room = null;
        EventManager events = EventManager.Instance;
        events.OnRoomEnter -= RoomEntered;
        events.OnRoomExit -= RoomLeft;
        events.OnPlayerSpawned -= HeroCame;
    }

    /// <summary>Draws a blessing with the given chance; null when there is nothing left to offer.</summary>
    /// <param name="onlyTag">The only tag that it must have; null when chance decides its tags.</param>
    /// <param name="isFromUnlocks">It was newly unlocked, and waited to be offered in the camp.</param>
    internal Bless? Determine(IChance chance, out BlessTag? onlyTag, out bool isFromUnlocks)
    {
        AltarDraw draw = CreateDraw(chance);
        _draw = draw;
        _drawnFor = GameManager.Instance.currentPlayerType;
        try
        {
            var drawn = DetermineBlessing(out bool isFixed, out BlessTag fixedTag) as Bless;
            onlyTag = isFixed ? fixedTag : null;
            isFromUnlocks = draw.IsFromUnlocks;
            return drawn;
        }
        finally
        {
            _draw = null;
        }
    }

    AltarDraw CreateDraw(IChance chance) => new(chance, DataManager.Instance.LootDB.GetLootTable(blessingLootTable));

    void Bind(RoomController? room)
    {
        if (room is null || room == _room)
            return;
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

    /// <summary>
    /// In the camp the next hero is chosen beside the altar, which may have drawn what he can't use. He has his own
    /// blessings by now, since the game heard of him before any altar.
    /// </summary>
    void HeroCame(Player hero)
    {
        if (_drawnFor is { } before && before != hero.playerType)
            RefreshCampBossBlessingOffer();
    }

    void Prepare()
    {
        Sleep();
        Taking.Forget();
        if (Waves is not null)
            return;
        bool isTaken = false;
        if (IsCamp && !Access.IsOpenInCamp)
            Offer.Clear();
        else if (Offer.TryRestore())
            isTaken = Offer.Blessing is null;
        else
            Offer.Draw();
        Taking.IsTaken = isTaken;
        if (Access.IsRoomClear)
            Wake();
    }

    void FollowWaves(WaveModeManager waves)
    {
        if (Taking.IsUnderWay)
            return;
        if (waves.HasBlessingOffersFor(Room) && _waveRevision != waves.BlessingOfferRevision)
        {
            _waveRevision = waves.BlessingOfferRevision;
            Sleep();
            Offer.GiveUp();
            Offer.Draw();
            Taking.IsTaken = false;
        }
        if (Access.IsOpenBetweenWaves)
            Wake();
        else if (_state != AlterState.Inactive)
            Sleep();
    }

    void Wake()
    {
        if (_state != AlterState.Inactive || Offer.Blessing is not { } blessing)
            return;
        _state = AlterState.OffIdle;
        Animator.SetBool("Interactive", true);
        if (IsCamp || Waves is not null)
            ShowBlessing(blessing);
    }

    void Play(SfxId sound) => Sfx.PlayAt(sound, Object.Position);
}

public enum AlterState
{
    Inactive = 0,

    /// <summary>Awake, and waits for the hero to come near.</summary>
    OffIdle = 1,

    /// <summary>The altar's blessing can be seen and taken.</summary>
    OnIdle = 2,
}
