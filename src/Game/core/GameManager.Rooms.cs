using System.Runtime;

/// <summary>The room in play: how far its fight is, and whether a boss has the stage for himself.</summary>
public partial class GameManager
{
    bool _bossIntroCinematicActive,
        _bossDeathCinematicActive;
    StageType _visualThemeForCamp,
        _karmaShopVisualTheme;

    public RoomController? CurrentRoom { get; set; }
    public RoomPhase CurrentRoomPhase { get; private set; }

    /// <summary>The clock of a boss fight stands still meanwhile.</summary>
    public bool IsBossCinematicActive => _bossIntroCinematicActive || _bossDeathCinematicActive;

    public StageType CampTheme => _visualThemeForCamp;

    /// <summary>How the camp's room looks, in place of the stage's own look. None for rooms of a run.</summary>
    public StageType VisualThemeOverride =>
        CurrentState != GameState.KarmaShop
        && !(CurrentState == GameState.Camp && CurrentRoom?.roomData?.roomType == RoomType.KarmaShop)
            ? StageType.None
        : _karmaShopVisualTheme != StageType.None ? _karmaShopVisualTheme
        : _visualThemeForCamp;

    public StageType GetThemeForRoom(RoomType roomType) =>
        CurrentState is not (GameState.Camp or GameState.KarmaShop) ? StageType.None
        : roomType == RoomType.KarmaShop ? StageType.Camp
        : _visualThemeForCamp;

    /// <summary>The camp looks like the stage that the last run ended in.</summary>
    public void SetCampThemes(StageType camp, StageType karmaShop) =>
        (_visualThemeForCamp, _karmaShopVisualTheme) = (camp, karmaShop);

    public void NotifyBossIntroCinematicBegin() => _bossIntroCinematicActive = true;

    public void NotifyBossIntroCinematicEnd() => _bossIntroCinematicActive = false;

    public void NotifyBossDeathCinematicBegin() => _bossDeathCinematicActive = true;

    public void NotifyBossDeathCinematicEnd() => _bossDeathCinematicActive = false;

    /// <summary>Before a run that was given up is left: what the bosses of the room still show ends at once.</summary>
    public void AbortBossCinematicsForForfeit()
    {
        foreach (Enemy enemy in CurrentRoom?.SpawnedEnemies.ToArray() ?? [])
            if (enemy is EnemyBoss { IsAlive: true } boss)
                boss.AbortCinematicFromForfeit();
        (_bossIntroCinematicActive, _bossDeathCinematicActive) = (false, false);
        if (FixedCanvasManager.InstanceOrNone is not { } hud)
            return;
        hud.FadeRootOnlyTo(1, 0);
        hud.SetBossHpVisible(false);
    }

    /// <summary>
    /// From the room in play into another one, where the hero begins at its place. The room starts with
    /// <see cref="BroadcastRoomStart"/>.
    /// </summary>
    public void EnterRoom(RoomController next)
    {
        LeaveFor(next);
        if (ActivePlayer is { } hero)
            RelocatePlayer(hero, StartOf(next, currentPlayerType));
        ComeInto(next);
    }

    /// <summary>The old room is switched off, and the cells of the new one can be stood on.</summary>
    internal void LeaveFor(RoomController next)
    {
        if (CurrentRoom is { IsAlive: true } left && left != next)
        {
            left.DeactivateRoom();
            // Whoever went through a portal has left already.
            if (CurrentRoomPhase != RoomPhase.None)
                BroadcastRoomExit(left.roomData);
            left.Object.IsOn = false;
            SecretRooms.Leave(left.roomData);
            SlimeTrap.ReleaseAllActivePooledInstances();
        }
        GridRepository.Instance.SetActiveContext(next.roomData?.GridContext ?? GridContextType.MainWorld);
        next.Object.IsOn = true;
    }

    /// <summary>Whatever is played ends here, with nobody left in it and nothing left to answer.</summary>
    internal void LeaveStage()
    {
        KarmaManager.Instance.ClearDeferredKarmaCardChoiceQueueForHubEntry();
        UIManager.Instance.ForceCloseAll();
        if (CurrentRoom is { IsAlive: true } room)
        {
            if (CurrentRoomPhase != RoomPhase.None)
                BroadcastRoomExit(room.roomData);
            room.DeactivateRoom();
        }
        LeaveRoom();
        DespawnAllPlayers();
        SlimeTrap.ReleaseAllActivePooledInstances();
    }

    /// <summary>With the hero in it.</summary>
    internal void ComeInto(RoomController room)
    {
        room.ActivateRoom();
        CameraController.Instance.PrepareFollowTargetImmediate(ActivePlayer?.Object);
        if (ActivePlayer is { } hero)
            room.roomLight2D?.Get<RoomLook>()?.Welcome(hero.Object);
        CurrentRoom = room;
        room.NotifyRoomEntrySyncListeners();
        if (room.roomData is not { } entered)
            return;
        EventManager.TellEach(EventManager.Instance.OnRoomEnter, entered);
        SecretRooms.PrepareNext(entered);
        TidyUp();
    }

    /// <summary>
    /// A new stage is half a million objects, and the memory is sorted soon after. Behind the cover nobody notices; in
    /// a fight it would take three pictures. Only what has lasted twice is left alone from then on.
    /// </summary>
    static void TidyUp()
    {
        // Where many games share the memory, each would stop all others. And before the program's first picture there
        // is nothing to tidy.
        if (GCSettings.IsServerGC || GCSettings.LatencyMode == GCLatencyMode.NoGCRegion)
            return;
        for (int times = 0; times < 2; times++)
            GC.Collect(1);
    }

    /// <summary>Where a hero begins; a room that says nothing has him in its middle.</summary>
    internal static CharacterSpawnData StartOf(RoomController room, PlayerType hero) =>
        room.GetPlayerSpawnData(0)
        ?? new((int)hero, new(room.roomData?.centerPos.x ?? 0, room.roomData?.centerPos.y ?? 0, 0), "");

    /// <summary>The hero's first move, blow or skill wakes the enemies. False when there was nobody to wake.</summary>
    /// <param name="reason">What he did.</param>
    public bool TryAdvanceCombatRoomFromEntryToActive(string reason)
    {
        if (CurrentRoomPhase != RoomPhase.Entry || CurrentRoom is not { IsAlive: true } room)
            return false;
        // Who practises may charge in peace and look how far his skill reaches.
        if (IsCharacterPracticeActive ? reason == "SkillCharge" : !room.HasLivingEnemies)
            return false;
        SetRoomPhase(RoomPhase.Active);
        if (room.roomData is { } data)
            EventManager.Instance.OnCombatEngaged?.Invoke(data);
        return true;
    }

    public void BroadcastRoomStart(Room room)
    {
        SetRoomPhase(
            IsCharacterPracticeActive || CurrentRoom is { IsAlive: true, HasLivingEnemies: true }
                ? RoomPhase.Entry
                : RoomPhase.Active
        );
        if (ActivePlayer is { } hero)
            KarmaManager.Instance.ReapplySessionShield(hero, refillLayersToTarget: false);
        EventManager.TellEach(EventManager.Instance.OnRoomStart, room);
        Stages.TellNotices();
    }

    public void BroadcastRoomExit(Room? room)
    {
        SetRoomPhase(RoomPhase.None);
        if (room is not null)
            EventManager.TellEach(EventManager.Instance.OnRoomExit, room);
    }

    /// <summary>It went with its scene.</summary>
    void LeaveRoom()
    {
        CurrentRoom = null;
        (_bossIntroCinematicActive, _bossDeathCinematicActive) = (false, false);
        SetRoomPhase(RoomPhase.None);
    }

    public void SetRoomPhase(RoomPhase phase)
    {
        if (phase == CurrentRoomPhase)
            return;
        CurrentRoomPhase = phase;
        EventManager.Instance.OnRoomPhaseChanged?.Invoke(phase);
    }
}
