/*
 * Opens the two popups that show summoned equipment and summoned fragments, each through
 * PopupTimes.Look, which gives back a time in milliseconds and the bytes left per second at rest.
 * The results shown are built from the item database, so nothing is really drawn. Both
 * measurements are printed as JSON, and together they decide the exit code.
 */
using System.Text.Json;

/// <summary>
/// The shows after a summon: the longest step of a first opening, and what an open one leaves behind in a second.
/// </summary>
static class DrawTimes
{
    [Trial(
        "--draw-times",
        "measures how long the shows after a summon keep the game waiting when they are opened first, and what "
            + "they leave behind at rest"
    )]
    public static int Measure()
    {
        using GameDriver driver = GameDriver.Start("ground");
        // Cut before the sign-in, so that this already goes without the server.
        driver.Server.IsCut = true;
        driver.SignIn("soak");
        driver.Find<SaveLoadDataManager>().InitializeFromLocal();
        ItemDatabase items = driver.Find<DataManager>().ItemDB;
        var times = new PopupTimes(driver);
        // Up to ten pieces of the lowest tier number, in the order of the database; Take gives
        // fewer without complaint.
        List<EquipmentItem> pieces =
        [
            .. items
                .GetItemsByCategory(ItemCategory.Equipment)
                .OfType<EquipmentItem>()
                .Where(static piece => piece.tier == 0)
                .Take(10),
        ];
        // Amount and rarity are the same for each fragment, so only the items differ.
        List<GachaManager.GachaResult> fragments =
        [
            .. items
                .GetItemsByCategory(ItemCategory.CharacterFragment)
                .Take(10)
                .Select(static item => new GachaManager.GachaResult(item, 10, ItemRarity.Rare)),
        ];
        (double box, long boxRests) = Look(
            () => Popups.Get<EquipGachaResultPopup>().ShowResults(pieces),
            static () => Popups.Get<EquipGachaResultPopup>().GoBack()
        );
        (double heroes, long heroesRest) = Look(
            () => Popups.Get<GachaResultPopup>().ShowResults(fragments, showRetry: true),
            static () => Popups.Get<GachaResultPopup>().GoBack()
        );
        Console.WriteLine(
            JsonSerializer.Serialize(
                new
                {
                    boxMilliseconds = box,
                    boxBytesASecond = boxRests,
                    heroMilliseconds = heroes,
                    heroBytesASecond = heroesRest,
                }
            )
        );
        // The slower popup must stay under 30 milliseconds, and neither may leave a single byte.
        return Math.Max(box, heroes) < 30 && boxRests + heroesRest == 0 ? 0 : 1;

        // The first way back only skips what is still to be shown.
        (double, long) Look(Action open, Action back) => times.Look(open, back, settle: back);
    }
}
