using System.Text.Json;
using Engine;

/// <summary>
/// What the choice of a hero costs: the longest step while it first opens, while one hero after the other steps into
/// the light, and what a second leaves behind at rest.
/// </summary>
static class HeroTimes
{
    [Trial(
        "--hero-times",
        "measures how long the choice of a hero keeps the game waiting when it is first opened and when another "
            + "steps into the light, and what it leaves behind at rest"
    )]
    public static int Measure()
    {
        using GameDriver driver = GameDriver.Start("ground");
        driver.SignIn();
        driver.Find<SaveLoadDataManager>().InitializeFromLocal();
        var shown = new ShownGame(driver);
        shown.VisitGate();
        double open = shown.Run(first: () => driver.Find<PopupCanvasManager>().OpenCharacterSelectPopup()),
            change = 0;
        CharacterSelectUIController screen = Popups.Get<CharacterSelectPopupUI>().controller;
        foreach (CharacterSelectSlot slot in screen.Slots.ToList())
            change = Math.Max(change, shown.Run(first: () => screen.Select(slot.playerType)));
        double about = shown.Run(first: () => screen.views.Show(HeroView.About));
        for (InfoTab tab = InfoTab.Blooming; tab <= InfoTab.Story; tab++)
            about = Math.Max(about, shown.Run(first: () => screen.details.BeginTabTransition(tab)));
        long atRest = shown.BytesASecond();
        Console.WriteLine(
            JsonSerializer.Serialize(
                new
                {
                    openMilliseconds = open,
                    changeMilliseconds = change,
                    pageMilliseconds = about,
                    bytesASecondAtRest = atRest,
                }
            )
        );
        return open < 30 && change < 16 && about < 16 && atRest == 0 ? 0 : 1;
    }
}
