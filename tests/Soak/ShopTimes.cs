/*
 * Opens the shop and its pages one after the other and measures two things for each: the longest
 * step in the first second, and the memory a picture needs once the page has come to rest.
 * ShownGame steps, draws and measures, while the order here makes sure that each page is measured
 * at its first showing. The exit code is 0 when the openings stay under 30 milliseconds and the
 * pages at rest need no memory.
 */
using System.Text.Json;
using Engine;
using OutGame.Backend;

/// <summary>
/// What Zeriz's shop costs: the longest step of its first opening and of each page, with the picture, and what a
/// picture leaves behind while no second changes.
/// </summary>
static class ShopTimes
{
    [Trial(
        "--shop-times",
        "measures how long the shop keeps the game waiting when it and its pages are first opened, and what it "
            + "leaves behind while it is open"
    )]
    public static int Measure()
    {
        using GameDriver driver = ExchangeMoney.Start(100);
        driver.Find<SaveLoadDataManager>().Server.highestNormalStageCleared = 9;
        Task read = driver.Find<ShopManager>().Initialize();
        // The shop's data is read beforehand, so that waiting for it doesn't count as opening.
        driver.StepUntil(() => read.IsCompleted, 10);
        var shown = new ShownGame(driver);
        shown.VisitGate();
        double opening = shown.Run(first: static () => PopupCanvasManager.Instance.OpenShop());
        ShopUI shop = Popups.Get<ShopUI>();
        var pages = new Dictionary<ShopTab, double>();
        var atRest = new Dictionary<ShopTab, long> { [ShopTab.Summon] = Left() };
        foreach (Button page in (Button[])[shop.membershipTabButton, shop.packageTabButton, shop.currencyTabButton])
        {
            // The time is taken before Left runs, because Left lets five more seconds pass on the
            // page.
            double longest = shown.Run(first: page.Press);
            (pages[shop.CurrentTab], atRest[shop.CurrentTab]) = (longest, Left());
        }
        Console.WriteLine(
            JsonSerializer.Serialize(
                new
                {
                    openMilliseconds = opening,
                    pageMilliseconds = pages,
                    bytesOfAPictureAtRest = atRest,
                }
            )
        );
        return opening < 30 && pages.Values.Max() < 30 && atRest.Values.Max() == 0 ? 0 : 1;

        // Of 600 pictures sorted by their bytes, BytesOfAPicture returns number 540 counted from
        // 0. Up to 59 may therefore need memory, such as those in which a countdown changes, and
        // the result is still 0.
        long Left()
        {
            shown.Run(5);
            return shown.BytesOfAPicture();
        }
    }
}
