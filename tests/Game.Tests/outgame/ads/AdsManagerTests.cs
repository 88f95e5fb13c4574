/*
 * Asks the manager for rewarded advertisements and plays the network's part by hand, to see that
 * each wish ends with the right calls. Ask writes down which of the three callbacks came, Told
 * gives them in order, and IsQuiet says whether the game's sound is paused. TriedNetwork answers
 * loads according to its mood, and TriedAd passes on events when a test tells it to. Time limits
 * are checked by running the driver to just before and just after them.
 */
using Engine;
using OutGame.Ads;
using Xunit;

/// <summary>Whatever an advertisement does wrong, the code that asked for it hears how it ended.</summary>
public sealed class AdsManagerTests : IDisposable
{
    readonly GameDriver _driver = GameDriver.Start("ground", language: "en");
    readonly TriedNetwork _network = new();
    readonly List<string> _told = [];
    readonly AdsManager _ads;

    public AdsManagerTests()
    {
        _driver.Game.Add<IAdNetwork>(_network);
        _ads = _driver.Manager<AdsManager>();
    }

    string Told => string.Join(' ', _told);
    bool IsQuiet => Game.Of<SoundMixer>().IsPaused;

    public void Dispose() => _driver.Dispose();

    /// <summary>It never hears of both a reward and a failure, and the sound of the game is back afterwards.</summary>
    [Theory]
    [InlineData("open earn close earn close", "reward closed")]
    [InlineData("open earn earn close", "reward closed")]
    [InlineData("open close earn", "closed")]
    [InlineData("open earn fail close", "failed")]
    [InlineData("fail open", "failed")]
    [InlineData("earn open", "")]
    public void Each_wish_ends_once(string events, string told)
    {
        Ask(AdPlacement.Revive);
        foreach (string what in events.Split(' '))
            _network.Shown.Tell(what);
        // As long as nothing has been told the wish is still open, so the sound must still be off;
        // once it has ended, the sound must be back.
        Assert.Equal((told, told.Length == 0), (Told, IsQuiet));
        // Ends the wish that is still open after "earn open". For the others it is one event too
        // many and must not disturb the sound.
        _network.Shown.Tell("close");
        Assert.False(IsQuiet);
    }

    [Theory]
    [InlineData("open earn close", true, false)]
    [InlineData("open close earn", false, false)]
    [InlineData("open earn fail", false, true)]
    public void Who_has_to_watch_gets_his_gift_for_the_whole_of_it(string events, bool isEarned, bool readsOfFailure)
    {
        // As long as nobody has said that he must, he needn't.
        Assert.True(_driver.Ask(static _ => AdsManager.Earn(AdPlacement.Revive)));
        // The reward was given without even loading an advertisement.
        Assert.Empty(_network.All);
        // From here on the player counts as one who has to watch.
        _driver.Manager<ShopManager>().ApplyMembershipCache(0, null, null, null);
        // Not waited for, so that the advertisement is under way while the same place is asked
        // again. The second wish gets false and must not touch the first.
        Task<bool> gift = AdsManager.Earn(AdPlacement.Revive);
        Assert.False(_driver.Ask(static _ => AdsManager.Earn(AdPlacement.Revive)));
        foreach (string what in events.Split(' '))
            _network.Shown.Tell(what);
        Assert.Equal(isEarned, _driver.Ask(_ => gift));
        // One advertisement was shown for both wishes, and the player reads a message only if it
        // failed, not if he closed it too early.
        Assert.Equal((1, readsOfFailure), (_network.All.Count(static ad => ad.IsShown), _driver.Message.Length > 0));
    }

    [Fact]
    public void While_an_advertisement_is_under_way_its_place_takes_no_second_one()
    {
        // The callbacks ask for the same place again, once from the reward and once from the
        // closing, to find the moment at which the place is free.
        _ads.ShowRewardedAd(AdPlacement.Revive, () => Ask(AdPlacement.Revive), null, () => Ask(AdPlacement.Revive));
        // Kept now, because Shown gives the latest one and will be the other place's advertisement
        // after the next wishes.
        TriedAd first = _network.Shown;
        Ask(AdPlacement.Revive);
        // Another place is not blocked, so of these two wishes only the first fails.
        Ask(AdPlacement.SatietyCharge);
        Assert.Equal("failed", Told);
        foreach (string what in (string[])["open", "earn", "close"])
            first.Tell(what);
        // Refused while the reward is paid, and shown when all is over.
        Assert.Equal(("failed failed", 3), (Told, _network.All.Count(static ad => ad.IsShown)));
    }

    /// <summary>
    /// The number is how long a wish may stay without an answer: 12 seconds if the network is
    /// silent, and none if it says or throws at once that there is nothing.
    /// </summary>
    [Theory]
    [InlineData(Mood.SilentAtStart, 12)]
    [InlineData(Mood.Silent, 12)]
    [InlineData(Mood.Empty, 0)]
    [InlineData(Mood.Refusing, 0)]
    [InlineData(Mood.OutOfOrder, 0)]
    // The network shows nothing, and says nothing of it.
    [InlineData(Mood.Fine, 12)]
    public void Nobody_waits_for_ever(Mood mood, float seconds)
    {
        _network.Mood = mood;
        Ask(AdPlacement.Revive);
        // Stops at 11.5 s for the silent moods, where nothing may have been told yet; the next
        // second crosses the limit of 12.
        _driver.Run(Math.Max(0.1f, seconds - 0.5f));
        if (seconds > 0)
            Assert.Equal("", Told);
        _driver.Run(1);
        Assert.Equal(("failed", false), (Told, IsQuiet));
        // Whatever comes now is thrown away, and the next one is shown.
        _network.Mood = Mood.Fine;
        // Gives the answer that was held back, if there is one. An advertisement that comes from
        // it belongs to a wish that has ended, so it must be destroyed.
        _network.Late?.Invoke();
        _driver.Run(0.1f);
        Assert.DoesNotContain(_network.All, static ad => ad is { WasLate: true, IsDestroyed: false });
        Ask(AdPlacement.Revive);
        foreach (string what in (string[])["open", "earn", "close"])
            _network.Shown.Tell(what);
        // The wish that was given up has added nothing more, and the new one ran its full course.
        Assert.Equal("failed reward closed", Told);
    }

    /// <summary>The network gets ready only after the start of the game has given it up.</summary>
    [Fact]
    public void A_network_that_is_ready_late_serves_a_player_who_still_waits()
    {
        _network.Mood = Mood.SilentAtStart;
        _ads.Begin();
        _driver.Run(4);
        // Asked while the network is still not ready. The wish is 3 seconds old when the network
        // answers, well within its limit of 12.
        Ask(AdPlacement.Revive);
        _driver.Run(3);
        _network.Mood = Mood.Fine;
        _network.Late?.Invoke();
        _driver.Run(0.1f);
        Assert.NotNull(_network.Shown);
    }

    /// <summary>
    /// An advertisement counts as gone once the window has been in front for five seconds with nothing to be seen.
    /// </summary>
    [Theory]
    [InlineData(true, "reward closed")]
    [InlineData(false, "failed")]
    public void An_advertisement_that_vanishes_without_a_word_makes_room_for_the_next(bool isEarned, string told)
    {
        Ask(AdPlacement.Revive);
        _network.Shown.Tell("open");
        if (isEarned)
            _network.Shown.Tell("earn");
        // Longer than five seconds, but the advertisement still shows, so nothing may end.
        _driver.Run(8);
        _driver.Game.Application.SetFocus(false);
        _network.Shown.IsShowing = false;
        // Again longer than five seconds, now with nothing to be seen, but the window is in the
        // background and that time doesn't count.
        _driver.Run(8);
        Assert.Equal(("", true), (Told, IsQuiet));
        _driver.Game.Application.SetFocus(true);
        // 4.5 s in front are too few and 5.5 are enough. A reward earned before the advertisement
        // vanished is still paid.
        _driver.Run(4.5f);
        Assert.Equal("", Told);
        _driver.Run(1);
        Assert.Equal((told, false), (Told, IsQuiet));
    }

    [Fact]
    public void What_cant_be_loaded_is_tried_less_and_less_often()
    {
        _network.Mood = Mood.Empty;
        _ads.InitializeSdk(null);
        // Six places, one after the other; then 5, 30 and 120 s after each failure.
        foreach ((float seconds, int loads) in (ReadOnlySpan<(float, int)>)[(4, 3), (16, 12), (30, 18), (120, 24)])
        {
            _driver.Run(seconds);
            Assert.Equal(loads, _network.Loads);
        }
    }

    [Fact]
    public void Who_leaves_a_card_early_gets_nothing_and_who_stays_is_paid()
    {
        // Without a network the game shows a card of its own. Leaving after 3 seconds tells only
        // of the closing, and taking the gift after 5.6 pays first and then closes.
        _driver.Game.Remove<IAdNetwork>(_network);
        foreach (bool stays in (bool[])[false, true])
        {
            Ask(AdPlacement.Revive);
            _driver.Run(stays ? 5.6f : 3);
            AdCardPopup card = Popups.Get<AdCardPopup>();
            Assert.True(card.IsOpen && IsQuiet);
            _driver.Click(stays ? card.take : card.leave);
            _driver.Run(0.5f);
        }
        Assert.Equal(("closed reward closed", false), (Told, IsQuiet));
    }

    void Ask(AdPlacement placement) =>
        _ads.ShowRewardedAd(placement, () => _told.Add("reward"), () => _told.Add("failed"), () => _told.Add("closed"));

    /// <summary>How a network of advertisements behaves.</summary>
    public enum Mood
    {
        Fine,
        /// <summary>
        /// Doesn't get ready until the test calls Late.
        /// </summary>
        SilentAtStart,
        /// <summary>
        /// Gets ready, but leaves loads unanswered until the test calls Late.
        /// </summary>
        Silent,
        /// <summary>
        /// Answers with neither an advertisement nor a reason.
        /// </summary>
        Empty,
        Refusing,
        /// <summary>
        /// Throws out of Load instead of answering.
        /// </summary>
        OutOfOrder,
    }

    sealed class TriedNetwork : IAdNetwork
    {
        public Mood Mood { get; set; }
        public List<TriedAd> All { get; } = [];
        /// <summary>
        /// The latest one that was given a viewer, even if it has closed since; null before the
        /// first.
        /// </summary>
        public TriedAd? Shown => All.FindLast(static ad => ad.IsShown);
        public Action? Late { get; private set; }

        public int Loads { get; private set; }

        public void Initialize(Action ready)
        {
            if (Mood == Mood.SilentAtStart)
                Late = ready;
            else
                ready();
        }

        public void Load(AdRequest request, Action<IFullScreenAd?, string?> loaded)
        {
            // Counted before the mood decides, so loads that fail or throw are counted too.
            Loads++;
            switch (Mood)
            {
                case Mood.OutOfOrder:
                    throw new InvalidOperationException("out of order");
                case Mood.Empty:
                    loaded(null, null);
                    break;
                case Mood.Refusing:
                    loaded(null, "not today");
                    break;
                case Mood.Silent:
                    // Keeps only the first unanswered load. The advertisement is made when Late is
                    // called, so until then All doesn't hold it.
                    Late ??= () => loaded(Make(isLate: true), null);
                    break;
                default:
                    loaded(Make(isLate: false), null);
                    break;
            }
        }

        public IBannerAd MakeBanner(AdRequest request, BannerPlace place) => throw new NotSupportedException();

        TriedAd Make(bool isLate)
        {
            var made = new TriedAd { WasLate = isLate };
            All.Add(made);
            return made;
        }
    }

    sealed class TriedAd : IFullScreenAd
    {
        /// <summary>
        /// Never set back, so IsShown stays true after the closing and the tests can count
        /// everything that was ever shown.
        /// </summary>
        IAdViewer? _viewer;

        public bool WasLate { get; init; }
        public bool IsDestroyed { get; private set; }
        public bool IsShown => _viewer is not null;
        public bool CanShow => true;
        public bool IsShowing { get; set; } = true;

        public void Show(IAdViewer viewer) => _viewer = viewer;

        public void Destroy() => IsDestroyed = true;

        /// <summary>
        /// Does nothing before Show has given a viewer. Any word but the three named ones counts as
        /// a failure.
        /// </summary>
        public void Tell(string what)
        {
            if (what == "open")
                _viewer?.Opened();
            else if (what == "earn")
                _viewer?.Rewarded();
            else if (what == "close")
                _viewer?.Closed();
            else
                _viewer?.Failed("it says so");
        }
    }
}
