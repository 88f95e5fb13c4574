using System.Text.Json;
using Engine;

/// <summary>
/// What the longest step costs when Hazel's counter opens, and when something is bought there: the first time, and
/// later ones.
/// </summary>
static class CounterTimes
{
    [Trial("--counter", "measures what it costs when Hazel's counter opens, and when something is bought there")]
    public static int Measure()
    {
        using GameDriver driver = GameDriver.Start("1.Game");
        GameManager game = driver.Find<GameManager>();
        driver.SignIn();
        driver.StepUntil(() => !game.InGamePlayPauseCheck(), 20);
        driver.Find<KarmaManager>().AddKarmaShopPointsDirect(20, save: true, emitEvent: true);
        game.Waking.Come(hasFallen: false);
        // Until the HUD was drawn, as it is beside her.
        var shown = new ShownGame(driver);
        shown.Run(3);
        var opening = new List<double>();
        var buying = new List<double>();
        for (int round = 0; round < 4; round++)
        {
            opening.Add(shown.Run(2, driver.Find<PopupCanvasManager>().OpenKarmaShop));
            KarmaUIController shop = Popups.Get<KarmaShopPopup>().Object.Get<KarmaUIController>();
            shop.slots[4].buyButton.Press();
            buying.Add(shown.Run(1, shop.slots[4].buyButton.Press));
            driver.Find<PopupCanvasManager>().CloseKarmaShop();
            driver.Run(1);
        }
        // He has never been out, so the server believes in nothing that he has from her.
        driver.Log.Errors.Clear();
        Console.WriteLine(JsonSerializer.Serialize(new { openMilliseconds = opening, buyMilliseconds = buying }));
        return 0;
    }
}
