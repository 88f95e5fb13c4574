/// <summary>A player who can pay on each page of the exchange, raids included, and has it open.</summary>
public static class ExchangeGame
{
    /// <summary>
    /// Throws if no offer has this id or if two share it.
    /// </summary>
    public static ExchangeOffer Offer(string id) =>
        GameDriver
            .SharedContent.All<ExchangePage>()
            .SelectMany(static page => page.offers)
            .Single(offer => offer.id == id);

    /// <param name="clock">Without one, time passes as it is played.</param>
    public static GameDriver Start(int ofEach, WallClock? clock = null)
    {
        // The raid coins come as a gift, while the other two coins below belong to a new account.
        // All have to be set before the server is built from this content.
        Content content = SteadyContent.Read([new() { item = ItemIDType.BorderBlockadeSeason1Coin, count = ofEach }]);
        Economy economy = content.Get<Economy>(Economy.ResourceName);
        economy.newAccount["universalFragment"] = ofEach;
        economy.newAccount["eventCoin"] = ofEach;
        foreach (ExchangePage page in content.All<ExchangePage>())
            page.isReady = true;
        GameDriver driver = GameDriver.Start(
            "ground",
            language: "en",
            server: new OwnServer(content: content),
            wallClock: clock
        );
        // The clock can follow only a game that exists, so this comes after the start and before
        // signing in.
        clock?.Follow(driver.Game);
        driver.SignIn();
        driver.Find<SaveLoadDataManager>().InitializeFromLocal();
        WelcomeGifts.Take(driver);
        // After the gifts are taken, so that the balances read here include the raid coins.
        driver.Ask(_ => driver.Find<UserCurrencyManager>().InitializeCurrency());
        // Reads the offers now, so that a test can look them up before it opens the shop.
        driver.Ask(_ => driver.Find<ShopManager>().RefreshExchangeShopConfigAsync(forceRefresh: true));
        return driver;
    }
}
