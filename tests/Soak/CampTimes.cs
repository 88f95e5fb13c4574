using System.Text.Json;
using Cost = (double Milliseconds, long BytesASecond);

/// <summary>
/// The doors of the camp, the two screens in which heroes grow together, and the list of special modes: their first
/// opening, and what they leave behind in a second.
/// </summary>
static class CampTimes
{
    [Trial(
        "--camp-times",
        "measures how long the camp's buttons, the seeds, the book and the list of special modes keep the game "
            + "waiting at their first opening, and what they leave behind at rest"
    )]
    public static int Measure()
    {
        // The game that players get was compiled before it starts; here the first one does it.
        Look();
        (Cost seeds, Cost book, Cost modes, Cost panel) = Look();
        Console.WriteLine(
            JsonSerializer.Serialize(
                new
                {
                    seedsMilliseconds = seeds.Milliseconds,
                    seedsBytesASecond = seeds.BytesASecond,
                    bookMilliseconds = book.Milliseconds,
                    bookBytesASecond = book.BytesASecond,
                    modesMilliseconds = modes.Milliseconds,
                    modesBytesASecond = modes.BytesASecond,
                    panelMilliseconds = panel.Milliseconds,
                    panelBytesASecond = panel.BytesASecond,
                }
            )
        );
        // The panel writes its counters once a second, also behind the list.
        return
            Math.Max(modes.Milliseconds, Math.Max(seeds.Milliseconds, book.Milliseconds)) < 30
            && panel.Milliseconds < 20
            && seeds.BytesASecond + book.BytesASecond == 0
            && Math.Max(modes.BytesASecond, panel.BytesASecond) < 1000
            ? 0
            : 1;
    }

    static (Cost Seeds, Cost Book, Cost Modes, Cost Panel) Look()
    {
        using GameDriver driver = GameDriver.Start("ground");
        driver.Server.IsCut = true;
        driver.SignIn("soak");
        SaveLoadDataManager save = driver.Find<SaveLoadDataManager>();
        save.InitializeFromLocal();
        save.Server.highestNormalStageCleared = 9;
        (save.Server.astraAttackLevel, save.Server.astraHpLevel) = (25, 22);
        FixedCanvasManager hud = driver.Open<FixedCanvasManager>();
        var times = new PopupTimes(driver);
        Cost seeds = times.Look(
            static () => PopupCanvasManager.Instance.OpenAstraPopup(),
            static () => Popups.Get<AstraPopupUI>().Close()
        );
        Cost book = times.Look(
            static () => PopupCanvasManager.Instance.OpenBlessDictionaryPopup(),
            static () => Popups.Get<BlessDictionaryPopupUI>().Close()
        );
        Cost panel = times.Look(hud.ForceCampPanelVisible, static () => { });
        // Every window of the list is open to him.
        save.Server.highestNormalStageCleared = 20;
        save.Server.RefreshEventModeUnlocks();
        Cost modes = times.Look(
            static () => PopupCanvasManager.Instance.OpenEventModePopup(),
            static () => Popups.Get<EventModePopupUI>().Close(),
            static () =>
            {
                if (!Popups.Get<EventModePopupUI>().IsOpen)
                    throw new InvalidOperationException("the list stayed shut");
            }
        );
        return (seeds, book, modes, panel);
    }
}
