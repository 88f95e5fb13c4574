/*
 * Counts the listeners in a camp at rest, then opens and closes offers in randomly chosen ways
 * with random pauses. After twenty times Look closes what is open, waits until the hero is free
 * and counts again. A count that differs from the first, or a hero who isn't free in time, makes
 * the trial fail. The methods share one OfferCamp, which Try creates and disposes of.
 */
using System.Reflection;
using OutGame.IAP;

/// <summary>
/// Offers are opened and closed at random moments. Afterwards nobody may listen to anything any more, and the hero must
/// walk.
/// </summary>
sealed class OfferStops(int times, int seed)
{
    const string First = "limited_package_startadventure";
    const int TimesBetweenLooks = 20;

    readonly Random _chance = new(seed);
    OfferCamp _camp;
    int _before,
        _held,
        _left,
        _seen;

    [Trial("--offer-stops", "opens and closes offers at random moments, and looks for listeners and a held hero")]
    public static int Play(int times = 50, int seed = 1) => new OfferStops(times, seed).Try();

    int Try()
    {
        using OfferCamp camp = _camp = new();
        _camp.Learn();
        _camp.ComeHome();
        _camp.Close();
        // Taken when the popup is closed again, so that listeners which the camp keeps for itself
        // don't count as left behind.
        _before = Listeners();
        for (int i = 0; i < times; i++)
            TryOne(i);
        Trials.Tell(
            new
            {
                times,
                seed,
                seen = _seen,
                held = _held,
                listenersLeft = _left,
                listeners = (_before, Listeners()).ToString(),
            }
        );
        return _held + _left == 0 ? 0 : 1;
    }

    void TryOne(int i)
    {
        Open();
        Wait();
        if (_camp.Popup.IsOpen)
            _seen++;
        Close();
        if (_chance.Next(3) > 0)
            Wait();
        // With 50 times he looks after i = 19 and i = 39.
        if (i % TimesBetweenLooks == TimesBetweenLooks - 1)
            Look();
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
                // This one goes on beside the trial until the popup is closed.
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
            // Comes in 1/4 * 1/20 = 1/80 of the closings. If the guard fails, the default closes
            // the popup.
            case 2 when _chance.Next(20) == 0:
                _camp.Play.ReturnToCamp(restoreHubPreparation: false, suppressDailyGiftAutoOpen: true);
                break;
            default:
                _camp.Popup.Close();
                break;
        }
    }

    /// <summary>Whether the hero is free, and nobody still listens.</summary>
    void Look()
    {
        if (_camp.Popup.IsOpen)
            _camp.Popup.Close();
        try
        {
            _camp.Driver.StepUntil(() => Whereabouts.IsFreeInCamp && !_camp.Popup.IsOpen, 30);
        }
        catch (TimeoutException)
        {
            // Counted and not thrown on, so the remaining times are still played.
            _held++;
        }
        // Counts looks, not listeners: as _before isn't renewed, one that stays behind counts
        // again at each later look.
        if (Listeners() != _before)
            _left++;
    }

    void Wait()
    {
        // Can be no step at all, so an offer may be closed in the same step in which it was
        // opened.
        for (int step = _chance.Next(120); step > 0; step--)
            _camp.Driver.Step();
    }

    static int Listeners()
    {
        object news = typeof(IAPManager).Assembly.GetType("OutGame.IAP.StoreNews").GetProperty("Now").GetValue(null);
        return Count(ShopManager.Instance, "OnPackagePurchaseAvailabilityChanged")
            + Count(news, "ProductsFetched")
            + Count(news, "OrdersChanged");
    }

    /// <summary>
    /// The delegate of an event lies in a private field of the same name, and is null without
    /// listeners, hence the 0. The event must be declared in the very class of the object, because
    /// private fields of a base class aren't found, and a renamed one ends the trial with an
    /// exception.
    /// </summary>
    static int Count(object who, string told) =>
        (who.GetType().GetField(told, BindingFlags.Instance | BindingFlags.NonPublic).GetValue(who) as Delegate)
            ?.GetInvocationList()
            .Length ?? 0;
}
