using Engine;

/// <summary>
/// A room in which any hero can be tried at his full power, won or not, against foes that never fall. It is played
/// beside the save: the camp, the run and the account stay as they are, also in the file.
/// </summary>
public sealed class CharacterPractice(GameManager game) : SpecialMode
{
    public const int CharacterPracticeBreakthroughLevel = 5;
    const EnemyType CharacterPracticeNormalEnemyId = EnemyType.Ghoul,
        CharacterPracticeBossEnemyId = EnemyType.AstraGolem;

    readonly List<PracticeFoe> _foes = [];

    // The hero who is tried.
    PlayerType _hero;
    int _skin;

    // What the player finds again afterwards: the room of the camp, its portal, and the screen.
    int _campRoom;
    bool _wasPortalOpen;

    /// <summary>He had left the camp before it could show all that his arrival had brought.</summary>
    bool _hasMissedNews;
    CharacterPracticeReturnTarget _returnTarget;
    DimensionBannerData? _banner;

    public override bool IsEndless => true;
    public override BossLimit BossLimit => BossLimit.None;
    public override bool AllowsPickaxe => true;

    /// <summary>The practice is played. Nothing that the hero does there counts.</summary>
    public bool IsActive { get; private set; }

    /// <summary>True from the way into the practice until the hero is back in the camp.</summary>
    public bool IsUnderWay { get; private set; }

    /// <summary>Whether he comes back into a camp that has shown him everything, so that nothing is new.</summary>
    public bool KnowsCamp => IsUnderWay && !_hasMissedNews;

    /// <summary>The portal out of Hazel's karma shop; null in other rooms.</summary>
    KarmaShopPortal? Portal => game.CurrentRoom?.Object.GetInChildren<KarmaShopPortal>(alsoInactive: true);

    public void RequestEnter(
        PlayerType hero,
        CharacterPracticeReturnTarget returnTarget,
        DimensionBannerData? banner,
        int skin
    )
    {
        if (game.onTransition || !StageManager.Instance.IsInCampMode || !HeroRecords.IsHero(hero))
            return;
        SaveLoadDataManager save = SaveLoadDataManager.Instance;
        if (!save.CanSave)
        {
            if (save.Continues.IsNormalWaiting)
                SystemMessages.Refuse("continue.title");
            return;
        }
        _hero = hero;
        _returnTarget = returnTarget;
        _banner = banner;
        _skin = skin >= 0 ? skin : save.GetLocalSelectedSkinIndex(hero);
        Passage.Lead(game, Enter, holdSeconds: 0, Arrive);
    }

    public override void GoHome()
    {
        if (!game.onTransition && IsActive)
            Passage.Lead(game, GoBack, holdSeconds: 0, OpenWhereItBegan);
    }

    public bool TryGetSkin(PlayerType hero, out int skin)
    {
        skin = _skin;
        return IsActive && hero == _hero;
    }

    /// <summary>Called when the scene goes. The practice ends with it.</summary>
    public override void Forget()
    {
        if (IsUnderWay)
            PutBack();
        IsUnderWay = false;
    }

    void Enter()
    {
        SaveLoadDataManager save = SaveLoadDataManager.Instance;
        CampArrivalFlowManager arrival = CampArrivalFlowManager.Instance;
        _hasMissedNews = !arrival.IsIdle;
        arrival.CancelForCampExit("CharacterPractice");
        save.CommitRuntimeIntoSave();
        save.PersistHubPreparationNow();
        _campRoom = save.CurrentFloorInStage;
        _wasPortalOpen = Portal is { IsOpen: true };
        save.Checkpoints.SetAside();
        IsUnderWay = true;
        try
        {
            Begin(save);
        }
        catch (Exception problem)
        {
            Log.Error("[CharacterPractice] the room could not be built", problem);
        }
        if (game is not { CurrentRoom.IsAlive: true, ActivePlayer: not null })
            GoBack();
    }

    void Begin(SaveLoadDataManager save)
    {
        game.Rooms.LeaveStage();
        RunInventory carried = save.ActiveRun.inventory;
        save.InitRuntimeDefaults(
            carried.gold,
            carried.keys,
            carried.pickaxes,
            clearStacks: false,
            resetBless: true,
            resetBingo: true,
            resetVitals: true,
            karmaPoints: 0,
            karmaGaugePoints: 0
        );
        IsActive = true;
        game.currentPlayerType = _hero;
        game.SetState(GameManager.GameState.InRun);
        StageManager stages = StageManager.Instance;
        stages.Clear();
        stages.LayRun(new(0, [RoomType.Boss], 1));
        RoomController room = RoomController.Build(
            stages.Rooms.Run[0],
            new() { prefab = CharacterPracticeSessionSettings.Instance.practiceMapPrefab, roomType = RoomType.Boss },
            StageType.Prison
        );
        game.Rooms.LeaveFor(room);
        CallFoes(room);
        game.SpawnPlayerAt(RoomChange.StartOf(room, _hero), _skin);
        if (game.ActivePlayer is not { } hero)
            return;
        CharacterPracticePlayerRules.Attach(hero);
        hero.Direction = Direction.Down;
        game.Rooms.ComeInto(room);
        FixedCanvasManager.InstanceOrNone?.SetPanelForState(game.CurrentState);
        FixedCanvasManager.InstanceOrNone?.SetPracticeModeActive(true);
    }

    /// <summary>
    /// Puts practice foes in place of the room's own. They don't count towards clearing the room, so that nothing ends
    /// with them.
    /// </summary>
    void CallFoes(RoomController room)
    {
        foreach (CharacterSpawnData record in room.EnemySpawnDatas)
        {
            bool isBoss = DataManager.Instance.EnemyDB.bosses.Any(boss => (int)boss.enemyType == record.SpawnID);
            EnemyType kind = isBoss ? CharacterPracticeBossEnemyId : CharacterPracticeNormalEnemyId;
            var spawn = new CharacterSpawnData((int)kind, record.SpawnPos, null);
            if (FoeChoice.Make(spawn, room, mayBeElite: false) is not { } foe)
                continue;
            foe.isSummonedEnemy = true;
            room.RegisterSpawnedEnemy(foe, countTowardsClear: false);
            _foes.Add(foe.Object.Add(new PracticeFoe()));
        }
        if (_foes.Count == 0)
            Log.Warning("[CharacterPractice] No normal enemy spawn tiles on practice map.");
        room.EnemySpawnDatas.Clear();
    }

    public override void Arrive()
    {
        if (IsActive && game.CurrentRoom is { IsAlive: true, roomData: var room })
            game.BroadcastRoomStart(room);
    }

    /// <summary>Brings the hero back into the camp, under a cover.</summary>
    void GoBack()
    {
        try
        {
            game.Rooms.LeaveStage();
            PutBack();
            game.Home.Restore(wasClosed: false, _campRoom);
            if (_wasPortalOpen)
                Portal?.Unlock();
            if (_campRoom == CampHub.KarmaShop)
                CampGoals.ResumeAtHazel();
        }
        finally
        {
            IsUnderWay = false;
            // Also if the way back has failed before this, or nothing would be saved any more.
            SaveLoadDataManager.Instance.Checkpoints.TakeBack();
            game.BeginAgainWithoutHero();
        }
    }

    void PutBack()
    {
        foreach (PracticeFoe foe in _foes)
            if (foe.IsAlive)
                foe.Object.Remove(foe);
        _foes.Clear();
        IsActive = false;
        FixedCanvasManager.InstanceOrNone?.SetPracticeModeActive(false);
        SaveLoadDataManager.Instance.Checkpoints.TakeBack();
    }

    void OpenWhereItBegan()
    {
        PopupCanvasManager screens = PopupCanvasManager.Instance;
        if (_returnTarget == CharacterPracticeReturnTarget.CharacterSelect)
        {
            screens.OpenCharacterSelectPopup();
            // The player has tried him to decide about him, or about his look.
            HeroSelection heroes = Popups.Get<CharacterSelectPopupUI>().controller.selection;
            heroes.Choose(_hero);
            heroes.Look(_skin);
        }
        else if (_banner is { } banner)
            screens.OpenDimensionSummonPopup(banner);
        _banner = null;
    }
}
