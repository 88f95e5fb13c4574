using Engine;
using OutGame.Ads;

/// <summary>
/// Advertisements report random events in random order. Each wish to see one must still end exactly once, and the sound
/// must be on again at the end.
/// </summary>
static class AdEvents
{
    /// <summary>
    /// How many places in the game show an advertisement for a reward. Each waits for one at a time, so no more than
    /// these are seen at once.
    /// </summary>
    const int Places = 4;

    /// <summary>Longer than the game waits for an advertisement to load or to open.</summary>
    const float LongSilenceSeconds = 13;

    [Trial(
        "--ad-events",
        "reports thousands of events of advertisements in random order, and checks that each wish ends once "
            + "and the sound comes back"
    )]
    public static int Run(int events = 1000, int seed = 1)
    {
        var chance = new Random(seed);
        using GameDriver driver = GameDriver.Start("ground", seed: seed);
        var network = new WildNetwork(chance);
        driver.Game.Add<IAdNetwork>(network);
        AdsManager ads = driver.Manager<AdsManager>();
        new SceneObject(nameof(SoundManager)).Add(new SoundManager { soundDatabase = new(), bgmCatalog = new() });
        List<Ends> wishes = [];
        for (int told = 0; told < events; )
        {
            if (chance.Next(6) == 0)
                wishes.Add(Wish(ads, AdPlacement.SatietyCharge + chance.Next(Places)));
            if (network.Shown.Count > 0)
            {
                told++;
                network.TellAny();
            }
            driver.Run(chance.Next(50) == 0 ? LongSilenceSeconds : chance.Next(3) * 0.05f);
        }
        // Wishes that are still waiting time out.
        network.IsOver = true;
        driver.Run(60);
        Findings wrong = Judge(wishes);
        wrong.TakeErrors(driver, "the game");
        return wrong.Tell(
            new
            {
                events,
                wishes = wishes.Count,
                rewarded = wishes.Sum(static wish => wish.Rewards),
                failed = wishes.Sum(static wish => wish.Failures),
            }
        );
    }

    static Ends Wish(AdsManager ads, AdPlacement placement)
    {
        var wish = new Ends();
        ads.ShowRewardedAd(placement, () => wish.Rewards++, () => wish.Failures++, () => wish.Closings++);
        return wish;
    }

    static Findings Judge(List<Ends> wishes)
    {
        var wrong = new Findings();
        foreach (Ends wish in wishes)
            wrong.Expect(
                wish is { Rewards: 0, Failures: 1, Closings: 0 } or { Rewards: 0 or 1, Failures: 0, Closings: 1 },
                $"a wish was rewarded {wish.Rewards} times, failed {wish.Failures} times and was closed "
                    + $"{wish.Closings} times"
            );
        wrong.Expect(!Game.Of<SoundMixer>().IsPaused, "the sound doesn't come back");
        wrong.Expect(wishes.Exists(static wish => wish.Rewards > 0), "no wish was ever rewarded");
        return wrong;
    }

    /// <summary>How often a wish was told of each end.</summary>
    sealed class Ends
    {
        public int Rewards,
            Failures,
            Closings;
    }

    sealed class WildNetwork(Random chance) : IAdNetwork
    {
        public List<WildAd> Shown { get; } = [];
        public bool IsOver { get; set; }

        public void Initialize(Action ready) => ready();

        public void Load(AdRequest request, Action<IFullScreenAd?, string?> loaded)
        {
            if (chance.Next(10) == 0)
                return;
            var made = new WildAd(this);
            for (int times = chance.Next(8) == 0 ? 2 : 1; times > 0; times--)
                loaded(chance.Next(8) == 0 ? null : made, chance.Next(8) == 0 ? "not today" : null);
        }

        public void TellAny()
        {
            // Mostly one of the newest advertisements reports something.
            IAdViewer viewer = Shown[
                ^Math.Min(Shown.Count, 1 + chance.Next(chance.Next(4) == 0 ? Shown.Count : Places))
            ].Viewer;
            switch (chance.Next(10))
            {
                case < 4:
                    viewer.Opened();
                    break;
                case < 7:
                    viewer.Rewarded();
                    break;
                case < 9:
                    viewer.Closed();
                    break;
                default:
                    viewer.Failed("it says so");
                    break;
            }
        }

        public IBannerAd MakeBanner(AdRequest request, BannerPlace place) => throw new NotSupportedException();
    }

    sealed class WildAd(WildNetwork all) : IFullScreenAd
    {
        public IAdViewer? Viewer { get; private set; }
        public bool CanShow => true;
        public bool IsShowing => !all.IsOver;

        public void Show(IAdViewer viewer)
        {
            Viewer = viewer;
            all.Shown.Add(this);
        }

        public void Destroy() { }
    }
}
