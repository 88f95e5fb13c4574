using System.Collections;
using Engine;
using OutGame.IAP;
using static EventAttemptPendingStore;

/// <summary>
/// A way to play beside the campaign. All of them begin by <see cref="SpecialModeEntry"/> and end by
/// <see cref="ModeVictory"/> or <see cref="ModeDefeat"/>, which ask here for whatever may be different. As it stands, a
/// mode is played on the small board, is won as soon as its goal is reached, and pays nothing.
/// </summary>
public class SpecialMode
{
    /// <summary>Its word in the list of all modes. The practice room has none.</summary>
    public GameModeType Type { get; private set; }

    /// <summary>All but the practice room.</summary>
    public static IEnumerable<SpecialMode> All => Enum.GetValues<GameModeType>().Select(Of).OfType<SpecialMode>();

    /// <summary>
    /// Null for the campaign and the first lessons. The mode that is played is always the same object, so any member
    /// may use what another one has left in a field. <see cref="GameManager.Mode"/> is a shorter way to that one.
    /// </summary>
    public static SpecialMode? Of(GameModeType mode) => Game.Own<PlayedMode>().Find(mode, Create);

    /// <summary>The build fails when a mode of the list has no line here.</summary>
    static SpecialMode? Create(GameModeType type)
    {
        SpecialMode? mode = type switch
        {
            GameModeType.Normal or GameModeType.Tutorial => null,
            // The chapter is chosen before the run begins.
            GameModeType.Classic when ChallengeChapterRuntime.IsAdditionalChapterActive => new ChapterMode(),
            GameModeType.Classic => new ChallengeMode(),
            GameModeType.GoldenGhoul => new GhoulMode(),
            GameModeType.Stardust => new StardustMode(),
            GameModeType.BorderBlockade => new RaidMode(),
            GameModeType.StoneDaily => new MineMode(),
            GameModeType.TrialOfBlasphemer => new WaveMode(),
            GameModeType.IcePuzzle or GameModeType.Sokoban => new PuzzleMode(),
            GameModeType.PvP => new SpecialMode(),
        };
        mode?.Type = type;
        return mode;
    }

    protected static GameManager Play => GameManager.Instance;
    protected static SaveLoadDataManager Save => SaveLoadDataManager.Instance;
    protected static StageManager Stages => StageManager.Instance;

    // What the player reads of it.

    /// <summary>
    /// The key of its name. The HUD shows that and <see cref="HudLine"/>; without one, stage and floor as in the
    /// campaign.
    /// </summary>
    public virtual string? Title => null;

    /// <summary>How far the hero has come in this run.</summary>
    public virtual string LevelLine =>
        Game.Of<Texts>().Format("UI_ChallengeStage_Name", EventModeData.GetModeLevel(Type));

    /// <summary>The line that the player sees all the time.</summary>
    public virtual string HudLine => LevelLine;

    /// <summary>How far the player has come in all his runs. Its window in the list of modes says it.</summary>
    public virtual string BestLine => Game.Of<Texts>().Format("modes.level", OpenLevel);

    /// <summary>
    /// The text that asks whether the player is sure to give up. What he would keep or lose is said by modes that know.
    /// </summary>
    public virtual string LeaveQuestion => "run.leave";

    // Its levels.

    /// <summary>What it pays, and how strong its foes are. Null for a mode that is always the same.</summary>
    public EventModeLevelTableAsset? Levels => Stages.eventModeLevelTables.Find(table => table.mode == Type);

    /// <summary>The player may also choose a lower level than the highest open one.</summary>
    public virtual bool OffersLevels => false;

    /// <summary>The highest level that the player may enter by now.</summary>
    public virtual int OpenLevel => 1;

    /// <summary>The highest that there is.</summary>
    public virtual int LastLevel => int.MaxValue;

    /// <summary>The level of a run that begins.</summary>
    /// <param name="chosen">Below 1 when the player had no choice.</param>
    public virtual int LevelFrom(int chosen) => Math.Max(0, chosen);

    // What opens it.

    /// <summary>
    /// The stage of the first campaign chapter that opens it, counted from 1; 0 for a mode that is open from the
    /// beginning. It stands with its levels, and in a mode without levels with its map.
    /// </summary>
    public virtual int FromStage =>
        Levels?.fromStage
        ?? (Stages.specialMapRegistry.TryGetForMode(Type, out SpecialMapRegistry.Entry? map) ? map.fromStage : 0);

    /// <summary>What keeps it closed when that stage is cleared, as the player reads it. Null for nothing.</summary>
    public virtual string? Lock => null;

    public virtual bool IsOpen => ModeUnlocks.Cleared >= FromStage && Lock is null;

    // The way in, in this order.

    /// <summary>
    /// Called when the list of modes opens, for a mode of which the server doesn't tell at each start. The window shows
    /// <see cref="BestLine"/> again when this has ended.
    /// </summary>
    public virtual Task ReadProgress() => Task.CompletedTask;

    /// <summary>
    /// <see cref="BestLine"/> may be another one, though nobody has called <see cref="ReadProgress"/>. For a mode of
    /// which something else asks the server too, such as its entry popup.
    /// </summary>
    public virtual event Action? ProgressChanged
    {
        add { }
        remove { }
    }

    /// <summary>Opens when the player taps that window.</summary>
    public virtual PopupUI EntryPopup => Popups.Get<EventModeConfirmPopupUI>();

    /// <summary>The stage to which the world map shows the way; null for none.</summary>
    public virtual StageType? OnMap() => null;

    /// <summary>Called when the camp has gone, before anything of the run is there.</summary>
    public virtual void Prepare() { }

    /// <summary>Called before the hero comes, since he is made from this board.</summary>
    public virtual void LayBoard() => LayBoard(BingoSize.Size3x3);

    /// <summary>The rooms of its map, one for each floor. The save keeps them.</summary>
    public virtual IEnumerable<RoomPrefabEntry> ChooseRooms(SpecialMapRegistry.Entry map)
    {
        RoomPrefabEntry[] rooms = map.roomDatabase.allRooms;
        return Enumerable
            .Range(0, map.roomCount)
            .Select(floor => map.randomOrder ? SpecialMapRooms.DrawOther(map) : rooms[floor % rooms.Length]);
    }

    /// <summary>Called when the hero stands in the first room, still behind the cover.</summary>
    public virtual void Equip(Player? hero) { }

    /// <summary>Called when the player sees that room.</summary>
    public virtual void Arrive() { }

    // How strong its foes are.

    /// <summary>The numbers of a mode that stand in no table of levels.</summary>
    public virtual StageSetting? OwnSetting(StageType stage) => null;

    /// <summary>The row of a level that isn't in the mode's usual table.</summary>
    public virtual EventModeLevelRow? OwnRow(int level) => null;

    /// <summary>Changes the numbers of one of several stages.</summary>
    public virtual void Adapt(StageSetting setting) { }

    /// <summary>Which part of their health and attack foes gain on each floor.</summary>
    public virtual (float Health, float Attack) GrowthOn(FloorGrowth floors) =>
        (floors.hpPerFloor, floors.attackPerFloor);

    /// <summary>How many cells far all foes see. Null for what their kind says.</summary>
    public virtual int? FoeSightRange => null;

    /// <summary>The player sees each room as a whole and without darkness.</summary>
    public virtual bool ShowsWholeRooms => false;

    // The fight.

    /// <summary>
    /// Several heroes take turns. Each has the same board and cards, and the one whom the player has chosen for the
    /// campaign stays chosen.
    /// </summary>
    public virtual bool HasParty => false;

    /// <summary>With a pickaxe in his bag the hero breaks the walls of its rooms.</summary>
    public virtual bool AllowsPickaxe => false;

    /// <summary>How much of the usual karma the hero gets.</summary>
    public virtual float KarmaShare => 1;

    /// <summary>Whether the bar of his karma is seen. It is of no use where nothing fills it.</summary>
    public virtual bool ShowsKarma => true;

    public virtual BossLimit BossLimit => BossLimit.Enrages;

    /// <summary>How much time there is for a boss. Null for what his kind says.</summary>
    public virtual float? BossSeconds => null;

    /// <summary>The time of a boss begins only when he has been introduced.</summary>
    public virtual bool BossTimeAwaitsIntro => false;

    /// <summary>Its bosses have more health than an int can hold.</summary>
    public virtual bool HasVastBoss => false;

    /// <summary>Called in each step while the time of a boss runs. Returns what is left of it.</summary>
    public virtual float CountDown(float left, float seconds) => Math.Max(0, left - seconds);

    /// <summary>
    /// The room of a boss is won. If that wins the mode, the result comes only some seconds later. So the mode notes
    /// here what it owes the player, or he would lose it by closing the game in between.
    /// </summary>
    public virtual void BossFell() { }

    /// <summary>A hero who has fallen is asked whether he rises again.</summary>
    public virtual bool OffersRevival => true;

    /// <summary>Asked when the hero has fallen. False when nobody takes his place, so that the run is lost.</summary>
    public virtual bool TryBringNextHero() => false;

    // How far it goes.

    /// <summary>
    /// Nobody wins or loses here, so no result is shown. It ends by <see cref="GoHome"/>, whenever the player wants.
    /// </summary>
    public virtual bool IsEndless => false;

    /// <summary>How often a run may go on after the game was closed in it.</summary>
    public virtual int MostContinues => 0;

    /// <summary>The hero comes into its next stage as he is, and not as into a new run.</summary>
    public virtual bool KeepsVitals => false;

    /// <summary>The account remembers how far he came in each stage, as in the campaign.</summary>
    public virtual bool RecordsFloors => false;

    /// <summary>Called when the hero has come to another floor of the same stage.</summary>
    public virtual void FloorReached() { }

    /// <summary>
    /// Asked when the last floor of a stage is done. False when no other stage follows, and then it may be won.
    /// </summary>
    public virtual bool TryGoOn() => false;

    /// <summary>Asked when a goal is reached.</summary>
    public virtual bool IsWon() => true;

    // What it pays. The server is asked to pay for an entry once the player has read the result and confirmed it.

    /// <summary>
    /// The mode claims its rewards with a message of its own. So the server isn't told of an entry, and a victory can't
    /// be given up any more while its result is shown.
    /// </summary>
    public virtual bool ClaimsByItself => false;

    /// <summary>
    /// The result of a victory stays on the screen until the server has paid. In other modes that may come later.
    /// </summary>
    public virtual bool IsPaidUnderResult => false;

    /// <summary>
    /// What a victory in this run pays. The player reads it when he comes, too. It is only a promise: the server pays
    /// for <see cref="FindEntry"/>, or for the mode's own claim.
    /// </summary>
    public virtual List<RewardPopup.RewardItemData> Prize() => [];

    /// <summary>What the server pays for a victory on that level.</summary>
    public virtual List<StageClearRewardEntry> RewardsOf(EventModeLevelRow row, int level) => row.clearRewards;

    /// <summary>Writes into the result what the victory pays.</summary>
    public virtual IEnumerator Co_Pay(ModeResult result)
    {
        result.Rewards.AddRange(Prize());
        yield break;
    }

    /// <summary>The entry for which the server pays the victory; null when it pays for none.</summary>
    public virtual PendingEventAttempt? FindEntry() => null;

    /// <summary>Asks the server to pay. Without an answer it is asked again later.</summary>
    /// <param name="ended">Gets false when the hero can't go home, since the game begins anew.</param>
    public virtual IEnumerator Co_Claim(PendingEventAttempt entry, Action<bool> ended)
    {
        Task claim = TryClaimAsync(entry, isWon: true, checkpointFloor: 0, ModeVictory.Tries);
        yield return Wait.Ended(claim, ModeResult.LongestWaitSeconds);
        ended(true);
    }

    // What it gives back.

    /// <summary>Settles a run that wasn't won, also one that can't go on.</summary>
    public virtual IEnumerator Co_GiveBack(ModeLoss loss, ModeResult result) => PaidEntry.Co_GiveBack(loss, result);

    // The way home.

    /// <summary>Brings the hero into the camp as he has left it, with the list of modes open.</summary>
    public virtual void GoHome()
    {
        LimitedPackageCampService.NotifySpecialModeRunEnded();
        Play.AbortBossCinematicsForForfeit();
        Forget();
        // An entry that nothing was won or lost with is over too.
        if (Find(Save.Progress.currentEventAttemptId) is { useServerEntryRefundV2: false, IsOwed: false } free)
            MarkResolved(free.attemptId);
        Play.ReturnToCamp(
            restoreHubPreparation: Play.Home.LeftBehind is not null,
            suppressDailyGiftAutoOpen: true,
            restoreEventModePopup: true
        );
    }

    /// <summary>Called on every way home, also when the run has failed. The save forgets the run by itself.</summary>
    public virtual void Forget() { }

    /// <param name="curses">Left out, as many as usual for that size.</param>
    protected static void LayBoard(BingoSize size, int? curses = null)
    {
        BingoManager board = BingoManager.Instance;
        board.SetBoardSize(size);
        board.Curses.InitializeCursedSlots(
            curses ?? board.Curses.GetDefaultStartingCurseCount(),
            notifyBoardUpdated: false
        );
    }
}
