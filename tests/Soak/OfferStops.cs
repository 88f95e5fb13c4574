using System.Reflection;
using System.Text.Json;
using Engine;
using OutGame.IAP;

/// <summary>
/// Offers are opened and closed at random moments. Afterwards nobody may listen to anything any more, and the hero must
/// walk.
/// </summary>
static class OfferStops
{
    const string First = "limited_package_startadventure";

    [Trial("--offer-stops", "opens and closes offers at random moments, and looks for listeners and a held hero")]
    public static int Play(int times = 50, int seed = 1)
    {
        var chance = new Random(seed);
        using var camp = new OfferCamp();
        camp.Learn();
        camp.ComeHome();
        camp.Close();
        int before = Listeners(),
            held = 0,
            left = 0,
            seen = 0;
        for (int i = 0; i < times; i++)
        {
            PopupCanvasManager hub = camp.Driver.Find<PopupCanvasManager>();
            switch (chance.Next(4))
            {
                case 0:
                    hub.OpenStepUpPackage();
                    break;
                case 1:
                    camp.Popup.OpenPickupPackage(null, null);
                    break;
                case 2:
                    camp.Play.Run(camp.Popup.Co_OpenPackageAndWaitUntilClosed(First));
                    break;
                default:
                    hub.OpenLimitedPackage(First);
                    break;
            }
            Wait();
            if (camp.Popup.IsOpen)
                seen++;
            switch (chance.Next(4))
            {
                case 0:
                    camp.Driver.Find<UIManager>().ForceCloseAll();
                    break;
                case 1:
                    camp.Popup.GoBack();
                    break;
                case 2 when chance.Next(20) == 0:
                    camp.Play.ReturnToCamp(restoreHubPreparation: false, suppressDailyGiftAutoOpen: true);
                    break;
                default:
                    camp.Popup.Close();
                    break;
            }
            if (chance.Next(3) > 0)
                Wait();
            if (i % 20 != 19)
                continue;
            if (camp.Popup.IsOpen)
                camp.Popup.Close();
            try
            {
                camp.Driver.StepUntil(() => camp.IsFree && !camp.Popup.IsOpen, 30);
            }
            catch (TimeoutException)
            {
                held++;
            }
            if (Listeners() != before)
                left++;
        }
        Console.WriteLine(
            JsonSerializer.Serialize(
                new
                {
                    times,
                    seed,
                    seen,
                    held,
                    listenersLeft = left,
                    listeners = (before, Listeners()).ToString(),
                }
            )
        );
        return held + left == 0 ? 0 : 1;

        void Wait()
        {
            for (int step = chance.Next(120); step > 0; step--)
                camp.Driver.Step();
        }

        static int Listeners()
        {
            object news = typeof(IAPManager)
                .Assembly.GetType("OutGame.IAP.StoreNews")
                .GetProperty("Now")
                .GetValue(null);
            return Count(ShopManager.Instance, "OnPackagePurchaseAvailabilityChanged")
                + Count(news, "ProductsFetched")
                + Count(news, "OrdersChanged");
        }

        static int Count(object who, string told) =>
            (who.GetType().GetField(told, BindingFlags.Instance | BindingFlags.NonPublic).GetValue(who) as Delegate)
                ?.GetInvocationList()
                .Length ?? 0;
    }
}
