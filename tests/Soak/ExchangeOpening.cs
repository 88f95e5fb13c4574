using System.Text.Json;
using Engine;

/// <summary>
/// What the exchange costs: the longest of its first steps, with the picture, and what a second leaves behind while the
/// same time is shown.
/// </summary>
static class ExchangeOpening
{
    [Trial(
        "--exchange-times",
        "measures how long the exchange keeps the game waiting when it is first opened, and what it leaves behind "
            + "while it is open"
    )]
    public static int Measure()
    {
        using GameDriver driver = ExchangeMoney.Start(100);
        var shown = new ShownGame(driver);
        shown.VisitGate();
        double shop = shown.Run(first: static () => PopupCanvasManager.Instance.OpenExchangeShopPopup());
        shown.Run(5);
        long atRest = shown.BytesASecond();
        double question = shown.Run(first: static () =>
            PopupCanvasManager.Instance.OpenExchangeConfirmPopup("universal_crystal_stone", static _ =>
                Task.FromResult(true)
            )
        );
        Console.WriteLine(
            JsonSerializer.Serialize(
                new
                {
                    openMilliseconds = shop,
                    questionMilliseconds = question,
                    bytesASecondAtRest = atRest,
                }
            )
        );
        return Popups.Get<ExchangeConfirmPopupUI>().IsOpen && shop < 30 && question < 30 && atRest == 0 ? 0 : 1;
    }
}
