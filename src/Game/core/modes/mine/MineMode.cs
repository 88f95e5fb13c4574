using Audio.SFX;
using Engine;

/// <summary>
/// The hidden mine goes down floor by floor: each is one room, built anew under a cover. The hero goes home
/// whenever he wants, with all that he has found. Nothing of it is told to the server here.
/// </summary>
sealed class MineMode : SpecialMode
{
    public override bool IsEndless => true;
    public override float KarmaShare => 0;
    public override string Title => "UI_SecretMine_Name";
    public override string LevelLine => NameOf(HiddenMineLocalState.DisplayFloor);
    public override string BestLine => LevelLine;
    public override string LeaveQuestion => "mine.leave";
    public override PopupUI EntryPopup => Popups.Get<HiddenMineDungeonEnterPopupUI>();

    /// <summary>A floor of the mine as players read it, counted from 1.</summary>
    public static string NameOf(int floor) => Game.Of<Texts>().Format("mine.floor", floor);

    public override Task ReadProgress() => HiddenMineLocalState.SyncFromServerAsync();

    public override event Action? ProgressChanged
    {
        add => HiddenMineLocalState.OnFloorProgressChanged += value;
        remove => HiddenMineLocalState.OnFloorProgressChanged -= value;
    }

    public override void Prepare() => HiddenMineLocalState.BeginVisit();

    /// <summary>The rocks that he has left fit only into the room in which they lay.</summary>
    public override IEnumerable<RoomPrefabEntry> ChooseRooms(SpecialMapRegistry.Entry map) =>
        HiddenMineLocalState.HasFloor ? [SpecialMapRooms.Last(map)] : base.ChooseRooms(map);

    public override void GoHome()
    {
        CurrencyItem.FlushPendingHiddenMineFloorLootReports();
        base.GoHome();
    }

    public void GoDown()
    {
        if (Play.onTransition)
            return;
        Passage.Lead(Play, BuildNext, holdSeconds: 0, TellPacked);
        Sfx.Play(SfxId.World_FloorTransition);
    }

    /// <summary>If the next floor can't be built, the hero goes home with all that he has found.</summary>
    void BuildNext()
    {
        // Without its map, an ordinary stage would begin.
        if (Stages.TryGetSpecialMap(StageType.StoneDaily, out _))
            Play.RunStart.GoOnWith(StageType.StoneDaily, LeaveFloor, GoHome);
        else
            GoHome();
    }

    static void LeaveFloor()
    {
        UIManager.Instance.ForceCloseAll();
        Play.BroadcastRoomExit(Play.CurrentRoom?.roomData);
        // The rocks are drawn by the run's name, so each floor gets a new one.
        Save.Identity.NameSpecial(level: 0);
        Save.Progress.rooms.Clear();
        Stages.Clear();
    }

    /// <summary>The belt counts from 0 again on each floor, so the player is told that his finds aren't lost.</summary>
    static void TellPacked()
    {
        if (HiddenMineLocalState.HasVisitRewards())
            InGameMessageManager.Instance.ShowLocalizedMessage(
                "mine.packed",
                Play.ActivePlayer?.Object,
                InGameMessageManager.Good
            );
    }
}
