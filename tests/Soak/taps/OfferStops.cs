/*
 * Opens and closes the popup of offers in random ways within one camp, and compares the number of
 * event listeners with the number counted at the start. Try prepares the camp, takes that first
 * count and runs the rounds; TryOne opens, waits, closes and now and then calls Look. Two kinds of
 * findings decide the exit code: a hero who isn't free in time, and a count of listeners that has
 * changed.
 */
using System.Reflection;
using OutGame.IAP;

/// <summary>
/// Opens and closes offers at random moments. Afterwards no listener may be left, and the hero must be able to walk.
/// </summary>
sealed class OfferStops(int times, int seed)
{
    const string First = "limited_package_startadventure";
    const int TimesBetweenLooks = 20;

    readonly Random _chance = new(seed);
    readonly Findings _held = new(),
        _left = new();
    OfferCamp _camp;
    int _before,
        _seen;

    [Trial(
        "--offer-stops",
        "opens and closes offers at random moments, and checks that no listener stays and the hero is free"
    )]
    public static int Play(int times = 50, int seed = 1) => new OfferStops(times, seed).Try();

    int Try()
    {
        using OfferCamp camp = _camp = new();
        _camp.Learn();
        _camp.ComeHome();
        _camp.Close();
        // This must be counted before the first round and with the popup closed, since Look asks
        // for exactly this number: fewer listeners are as wrong as more.
        _before = Listeners();
        for (int done = 1; done <= times; done++)
            TryOne(done);
        Trials.Tell(
            new
            {
                times,
                seed,
                seen = _seen,
                held = _held.Count,
                listenersLeft = _left.Count,
                listeners = (_before, Listeners()).ToString(),
            }
        );
        return _held.Count + _left.Count == 0 ? 0 : 1;
    }

    void TryOne(int done)
    {
        Open();
        Wait();
        if (_camp.Popup.IsOpen)
            _seen++;
        Close();
        // One time in three the next opening follows directly on the closing, with no step between
        // them.
        if (_chance.Next(3) > 0)
            Wait();
        // With 50 rounds it looks after 20, 40 and 50.
        if (done % TimesBetweenLooks == 0 || done == times)
            Look($"after {done}");
    }

    void Open()
    {
        PopupCanvasManager hub = _camp.Driver.Find<PopupCanvasManager>();
        switch (_chance.Next(4))
        {
            case 0:
                hub.OpenStepUpPackage();
                break;
            case 1:
                _camp.Popup.OpenPickupPackage(null, null);
                break;
            case 2:
                _camp.Play.Run(_camp.Popup.Co_OpenPackageAndWaitUntilClosed(First));
                break;
            default:
                hub.OpenLimitedPackage(First);
                break;
        }
    }

    void Close()
    {
        switch (_chance.Next(4))
        {
            case 0:
                _camp.Driver.Find<UIManager>().ForceCloseAll();
                break;
            case 1:
                _camp.Popup.GoBack();
                break;
            // The second draw happens only after a 2, so this comes once in 80 closings. When it
            // fails, the default closes the popup.
            case 2 when _chance.Next(20) == 0:
                _camp.Play.ReturnToCamp(restoreHubPreparation: false, suppressDailyGiftAutoOpen: true);
                break;
            default:
                _camp.Popup.Close();
                break;
        }
    }

    /// <summary>Checks that the hero is free and no listener is left.</summary>
    void Look(string when)
    {
        if (_camp.Popup.IsOpen)
            _camp.Popup.Close();
        try
        {
            _camp.Driver.StepUntil(() => Whereabouts.IsFreeInCamp && !_camp.Popup.IsOpen, 30);
        }
        catch (TimeoutException problem)
        {
            // A timeout is noted and not passed on, so the listeners are still counted and the
            // later rounds still run.
            _held.Add($"{when}: {problem.Message}");
        }
        _left.Expect(Listeners() == _before, $"{when}: {Listeners()} listen, and {_before} did before");
    }

    void Wait()
    {
        for (int step = _chance.Next(120); step > 0; step--)
            _camp.Driver.Step();
    }

    static int Listeners()
    {
        // The type and its property are found by name, so renaming them breaks this only when it
        // runs, not when it is built.
        object news = typeof(IAPManager).Assembly.GetType("OutGame.IAP.StoreNews").GetProperty("Now").GetValue(null);
        return Count(ShopManager.Instance.Packages, nameof(PackagesLeft.Changed))
            + Count(news, "ProductsFetched")
            + Count(news, "OrdersChanged");
    }

    /// <summary>
    /// An event declared without accessors keeps its listeners in a private field of the same name,
    /// which is null while nobody listens; that counts as 0. GetField finds such a field only in
    /// the object's own type, not in a base type.
    /// </summary>
    static int Count(object who, string told) =>
        (who.GetType().GetField(told, BindingFlags.Instance | BindingFlags.NonPublic).GetValue(who) as Delegate)
            ?.GetInvocationList()
            .Length ?? 0;
}
