/*
 * Sets up a signed-in player for the quest tests that derive from it, and gives them the steps
 * they share. The constructor starts the game with a server, a disk and a clock that tests can
 * disturb, then notes the gems before anything is claimed. A test that needs loaded quests calls
 * Open or Read, then reports progress or uses DoAll, and calls Settle before it looks at what the
 * server has paid.
 */
using Engine;
using OutGame.Auth;
using OutGame.Backend;
using Server;

/// <summary>On the real server, which gives a newcomer five quests.</summary>
public abstract class QuestGame : IDisposable
{
    protected const string Kill = "daily_kill",
        Floors = "daily_floors";

    protected QuestGame()
    {
        Driver = GameDriver.Start(
            "ground",
            files: Disk,
            language: "en",
            server: new OwnServer(content: WithFive()),
            wallClock: Wall
        );
        // Wall is handed to Start before there is a game, so it can get its game only now.
        Wall.Game = Driver.Game;
        Driver.SignInWithPurse();
        Quests = Driver.Find<DailyQuestManager>();
        GemsAtFirst = Gems;
    }

    protected WallClock Wall { get; } = new(new(2026, 1, 1, 0, 0, 0, TimeSpan.Zero));
    protected ForgetfulFiles Disk { get; } = new();
    protected GameDriver Driver { get; }
    protected DailyQuestManager Quests { get; }

    /// <summary>How many gems a newcomer has.</summary>
    protected int GemsAtFirst { get; }

    protected int Gems => Driver.Find<UserCurrencyManager>().StarGem;

    /// <summary>How many gems a newcomer has after taking the rewards of all five quests and the chest.</summary>
    protected int GemsAtEnd => GemsAtFirst + Quests.SelectedQuests.Sum(GiftOf) + GemsIn(Quests.Config.milestoneRewards);

    public void Dispose()
    {
        Driver.Dispose();
        GC.SuppressFinalize(this);
    }

    protected int GiftOf(string quest) => GemsIn(Quests.Config.GetQuestById(quest).rewards);

    /// <summary>
    /// Counts star gems alone. Other kinds of reward add nothing, and a list without gems gives 0.
    /// </summary>
    static int GemsIn(List<DailyQuestRule.RewardEntry> rewards) =>
        rewards.Where(static reward => reward.itemType == ItemIDType.StarGem).Sum(static reward => reward.amount);

    protected void Read() => Driver.Ask(_ => Quests.SyncAsync());

    protected void DoAll()
    {
        // Goes through a copy, so a report that changes the selection can't break the loop. A
        // report of 100 completes each of the five quests, as progress stops at the target.
        // Without loaded quests nothing happens.
        foreach (string quest in Quests.SelectedQuests.ToList())
            Quests.ReportProgress(Quests.Config.GetQuestById(quest).questType, 100);
    }

    protected void Settle()
    {
        Driver.TellAll();
        Driver.Run(5);
    }

    protected void Reopen()
    {
        Popups.Get<DailyQuestPopupUI>().Close();
        Driver.Run(1);
        Open();
    }

    protected void CloseGifts()
    {
        if (Popups.Get<RewardPopup>() is { IsOpen: true } gifts)
            gifts.Close();
        // Time passes even if no popup was open, so callers go on after the same 0.6 seconds
        // either way.
        Driver.Run(0.6f);
    }

    protected DailyQuestUIController Open()
    {
        PopupCanvasManager.Instance.OpenQuestPopup();
        Driver.Run(1);
        return Popups.Get<DailyQuestPopupUI>().Object.Get<DailyQuestUIController>();
    }

    /// <summary>Only these five are ready, as many as the chest needs. The real content may have more.</summary>
    static Content WithFive()
    {
        Content content = SteadyContent.Read();
        // Sets the flag both ways: a rule outside the five is switched off even if the content has
        // it ready.
        foreach (DailyQuestRule rule in content.Get<QuestRules>(QuestRules.ResourceName).questPool)
            rule.isReady = rule.questId is Kill or Floors or "daily_chest" or "daily_satiety" or "daily_karma";
        return content;
    }
}
