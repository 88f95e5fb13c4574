using OutGame.Backend;
using OutGame.IAP;
using Server;

/// <summary>A player in his camp, to whom something may be offered whenever he comes home.</summary>
public sealed class OfferCamp : IDisposable
{
    const float LongestWaySeconds = 30;

    public OfferCamp(StoreMode store = StoreMode.Trial, Content? content = null)
    {
        Driver = GameDriver.Start(
            "1.Game",
            server: new OwnServer(content: content, store: store),
            wallClock: Clock,
            language: "en",
            journal: new(Told)
        );
        Clock.Game = Driver.Game;
        Driver.SignIn();
        Driver.Ask(_ => Driver.Find<IAPManager>().TryOpenStoreAsync());
        Driver.StepUntil(static () => Whereabouts.IsFreeInCamp, LongestWaySeconds);
    }

    public GameDriver Driver { get; }
    public ToldEvents Told { get; } = new();
    public WallClock Clock { get; } = new();
    public LimitedPackagePopupUI Popup => Popups.Get<LimitedPackagePopupUI>();
    public GameManager Play => Driver.Find<GameManager>();

    /// <summary>Marks the first summons as done, since the first offer comes only after it.</summary>
    public void Learn() => Driver.Ask(BackendClients.Save.SetHeroPickUpTutorialDoneAsync);

    /// <summary>Brings him home, and waits until he can walk or reads what is offered.</summary>
    public void ComeHome()
    {
        Play.ReturnToCamp(restoreHubPreparation: false, suppressDailyGiftAutoOpen: true);
        Driver.Step();
        Driver.StepUntil(() => Whereabouts.IsFreeInCamp || Popup.IsOpen, LongestWaySeconds);
    }

    /// <summary>Reads the offer, and closes it.</summary>
    public void Close()
    {
        const float ReadingSeconds = 0.5f;
        Driver.Run(ReadingSeconds);
        Popup.Close();
        Driver.StepUntil(static () => Whereabouts.IsFreeInCamp, LongestWaySeconds);
    }

    public void Dispose() => Driver.Dispose();
}
