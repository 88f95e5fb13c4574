/*
 * Lets a purchase, daily gifts, notices, an offer and a stone all arrive in the camp at one
 * moment, and checks that none shows while the player is busy and that they then come one at a
 * time. Begin starts what he is in the midst of and returns what ends it, SendAll sends the five,
 * and Read steps on and closes what is open. The list _seen is shared: the boards and the offers
 * are given it, and Read adds the popups. The store has to be open before a test begins, which the
 * constructor sees to.
 */
using System.Collections;
using System.Numerics;
using Engine;
using OutGame.Backend;
using OutGame.Boot;
using OutGame.IAP;
using Xunit;

/// <summary>
/// All that comes by itself in the camp wants to come at the same moment, while the player is in the midst of something
/// else. Another thing of either kind needs a line here.
/// </summary>
public sealed class LullTests : IDisposable
{
    readonly GameDriver _driver = GameDriver.Start("1.Game");
    readonly ScriptedStore _store = new();
    readonly List<string> _seen = [];
    readonly Board[] _boards;

    public LullTests()
    {
        // Both write into the one list, so the test can count them together with the popups.
        _boards = [new("gift", _seen), new("notices", _seen)];
        _driver.WaitForCamp();
        _driver.SignIn("me");
        // The store must be known to the game before IAPManager is asked to open it.
        _driver.Game.Add<IStore>(_store);
        BackendClients.SetIap(
            new FirebaseIapBackendClient(
                new InstantServer { Usual = """{"ok":true,"data":{"status":"granted","ledgerId":"l"}}""" }
            )
        );
        // Not awaited: the opening goes on only while the game steps. So it is started, given a
        // second, answered by Fetched, and only then is its result asked for.
        Task<bool> opened = IAPManager.Instance.TryOpenStoreAsync();
        _driver.Run(1);
        _store.Fetched();
        Assert.True(_driver.Ask(_ => opened));
        // A newcomer would see only one of them.
        Save.Server.deathCount = 6;
    }

    public enum Midst
    {
        Nothing,
        Press,
        Settings,
        Rewards,
        News,
        Blessing,
    }

    /// <summary>
    /// A new value of Midst becomes a case by itself, but it also needs a branch in Begin, whose
    /// default begins nothing.
    /// </summary>
    public static TheoryData<Midst> All => [.. Enum.GetValues<Midst>()];

    static GameManager Play => GameManager.Instance;
    static SaveLoadDataManager Save => SaveLoadDataManager.Instance;
    static PopupUI? Open => UIManager.Instance.CurrentOpenPopup;

    public void Dispose() => _driver.Dispose();

    [Theory]
    [MemberData(nameof(All))]
    public void Whatever_comes_by_itself_waits_for_the_player_and_comes_alone(Midst midst)
    {
        Action end = Begin(midst);
        SendAll();
        // With nothing to wait for, things may come at once, so no time is allowed before the
        // check. Otherwise five seconds must pass without any of them.
        _driver.Run(midst == Midst.Nothing ? 0 : 5);
        Assert.Empty(_seen);
        end();
        // Read takes each step here, so things are closed as they come; after 30 s the wait fails.
        _driver.StepUntil(() => _seen.Count >= 5 && Whereabouts.IsFreeInCamp, 30, Read);
        // Sorted, because the order of their coming is free. Each has to come exactly once.
        Assert.Equal(["bought", "gift", "notices", "offer", "stone"], _seen.Order());
    }

    /// <summary>The news lie below the shop, so he can't read them before he leaves it.</summary>
    [Fact]
    public void What_is_bought_over_the_news_is_shown_at_once()
    {
        Begin(Midst.News);
        _driver.OpenPopup<ShopUI>();
        _store.Tell(new StoreOrder("shinecrystal_20", "t1"));
        // The news are never closed here, so a purchase that waited for them would miss the five
        // seconds.
        _driver.StepUntil(static () => Popups.Get<RewardPopup>().IsOpen, 5);
    }

    /// <returns>What ends it.</returns>
    Action Begin(Midst midst)
    {
        switch (midst)
        {
            case Midst.Press:
                Vector2 place = new(400, 900);
                _driver.Touch(1, place);
                _driver.Step();
                // The finger stays down until this is called, and is lifted where it was set down.
                return () => _driver.Lift(1, place);
            case Midst.Settings:
                return _driver.OpenPopup<SettingsPopupUI>().Close;
            case Midst.Rewards:
                PopupCanvasManager.Instance.OpenRewardPopup([new(ItemIDType.StarSeed, 7)]);
                _driver.Run(1);
                return Popups.Get<RewardPopup>().Close;
            case Midst.News:
                NoticeSystemManager.Instance.ShowNotice(new() { titleKey = "News", autoCloseDuration = 0 });
                return NoticeSystemManager.Instance.CloseCurrentNotice;
            case Midst.Blessing:
                BlessingAltarController statue = _driver
                    .FindAll<BlessingAltarController>()
                    .First(static altar => altar.HasDirectionGuideTarget);
                // The hero has to get to the statue first, so the blessing popup counts as begun
                // only once the blessing is used up.
                Play.ActivePlayer.thisController.Use(statue.GuideGrid);
                _driver.StepUntil(() => statue.HasConsumedBlessing, 10);
                return PopupCanvasManager.Instance.blessBingoPopupController.Close;
            default:
                return static () => { };
        }
    }

    void SendAll()
    {
        _driver.Game.Add<IDailyGifts>(_boards[0]);
        _driver.Game.Add<INoticeBoard>(_boards[1]);
        PreloadSessionCache.Instance.DailyGifts = [new()];
        var offers = new Offers(_seen);
        offers.Candidates.Add(LimitedPackageCampService.AutoPopupCandidate.ForPackage("offer"));
        // The offers are already in sync when the game gets to know them, so nothing but the
        // player holds them back.
        offers.Sync.SetResult();
        _driver.Game.Add<ICampOffers>(offers);
        Save.ActiveRun.inventory.karmaShopPendingResonanceStones = 1;
        // Told after gifts, notices, offers and the pending stone are in place, so that the
        // arrival in the camp finds them all.
        Play.Arrival.CampStands();
        _store.Tell(new StoreOrder("shinecrystal_20", "t1"));
    }

    /// <summary>Plays on, and closes what the player has read.</summary>
    void Read()
    {
        _driver.Step();
        // Boards aren't popups of the UIManager, so both kinds are added up: more than one at a
        // time means that two things came together.
        Assert.InRange(_boards.Count(static board => board.IsOpen) + (Open is null ? 0 : 1), 0, 1);
        // A popup that is still locked can't be closed by a player yet, so it is left for a later
        // step.
        if (Open is not { canvasGroup.isLocked: false } read)
            return;
        // Whatever isn't a RewardPopup counts as the stone, so another kind of popup needs a name
        // of its own here.
        _seen.Add(read is RewardPopup ? "bought" : "stone");
        read.Close();
    }

    /// <summary>
    /// Stands for either board: it notes its name when it opens and closes by itself half a second
    /// later, in real time rather than game time. A closing time of 0 means closed, both at the
    /// start and after Close.
    /// </summary>
    sealed class Board(string name, List<string> seen) : IDailyGifts, INoticeBoard
    {
        double _closesAt;

        public bool IsOpen => !Game.Current.Clock.IsRealOver(_closesAt);

        public void Open(DailyService.DailyGiftStatus season)
        {
            seen.Add(name);
            _closesAt = Game.Current.Clock.RealTime + 0.5;
        }

        public IEnumerator Co_OpenAutomaticallyAndWaitUntilClosed()
        {
            Open(new());
            yield return Wait.While(() => IsOpen);
        }

        public IEnumerator Co_ShowNoticesAndWaitUntilClosed()
        {
            // Ends without noting anything, so notices that came this way would be missing from
            // the list.
            yield break;
        }

        public void Close() => _closesAt = 0;
    }
}
