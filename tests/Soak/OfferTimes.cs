using System.Text.Json;
using Engine;
using OutGame.IAP;

/// <summary>
/// What Zeriz's counter costs: the longest step of its first opening, with the picture, and what a second leaves behind
/// while the same hour is shown.
/// </summary>
static class OfferTimes
{
    [Trial(
        "--offer-times",
        "measures how long an offer keeps the game waiting when it is first opened, and what it leaves behind "
            + "while it is open"
    )]
    public static int Measure()
    {
        using var camp = new OfferCamp();
        var shown = new ShownGame(camp.Driver);
        camp.Learn();
        shown.VisitGate();
        camp.Driver.Ask(static async _ =>
        {
            await LimitedPackageCampService.Offers.RefreshOfferStateForCurrentCampAsync();
            return true;
        });
        shown.Run();
        // The camp counts down what is there for a while, also behind it.
        long camps = shown.BytesASecond();
        double opening = shown.Run(first: static () =>
            PopupCanvasManager.Instance.OpenLimitedPackage("limited_package_startadventure")
        );
        bool isOpen = camp.Popup.IsOpen;
        shown.Run(3);
        long own = shown.BytesASecond() - camps;
        Console.WriteLine(
            JsonSerializer.Serialize(
                new
                {
                    isOpen,
                    openMilliseconds = opening,
                    bytesASecondAtRest = own,
                    ofTheCamp = camps,
                }
            )
        );
        return isOpen && opening < 30 && own <= 0 ? 0 : 1;
    }
}
