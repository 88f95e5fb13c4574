/*
 * Opens the profile, the looks and the names one after the other in a single game, and times the
 * first steps of each with its picture. The local function Open fills two tables under the same
 * name, one with milliseconds and one with the bytes left behind at rest. The second tab of the
 * looks and each script typed into the name field are only timed.
 */
using System.Text.Json;
using Engine;

/// <summary>
/// What the profile and its two popups cost at their first opening, what new scripts cost while they are written, and
/// what a second leaves behind at rest.
/// </summary>
static class ProfileTimes
{
    [Trial(
        "--profile-times",
        "measures how long the profile, the names and the looks keep the game waiting when they are first opened "
            + "and written, and what they leave behind at rest"
    )]
    public static int Measure()
    {
        using GameDriver driver = GameDriver.Start("ground");
        driver.SignIn();
        driver.Find<SaveLoadDataManager>().InitializeFromLocal();
        var shown = new ShownGame(driver);
        shown.VisitGate();
        Dictionary<string, double> milliseconds = [];
        Dictionary<string, long> atRest = [];
        Open<UserProfilePopupUI>("profile");
        Open<ProfileCustomSubPopup>("looks");
        // Needs the looks still open from the line before.
        milliseconds["frames"] = shown.Run(first: static () => Popups.Get<ProfileCustomSubPopup>().tabs.Choose(1));
        Popups.Get<ProfileCustomSubPopup>().Close();
        // Lets the closing pass unmeasured, so that it isn't charged to the names.
        shown.Run();
        Open<NameEditSubPopup>("name");
        foreach (string script in (string[])["가나다", "José", "Имя", "なまえ", "名前"])
            milliseconds[script] = shown.Run(first: () =>
                Popups.Get<NameEditSubPopup>().nicknameInput.Written = script
            );
        // The relaxed encoder prints the scripts, which are keys here, as letters instead of
        // escape codes.
        Console.WriteLine(
            JsonSerializer.Serialize(
                new { milliseconds, bytesASecondAtRest = atRest },
                new JsonSerializerOptions
                {
                    Encoder = System.Text.Encodings.Web.JavaScriptEncoder.UnsafeRelaxedJsonEscaping,
                }
            )
        );
        // One slow entry or one byte at rest fails the trial; exactly 30 milliseconds is too slow
        // already.
        return milliseconds.Values.All(static one => one < 30) && atRest.Values.All(static bytes => bytes == 0) ? 0 : 1;

        void Open<T>(string name)
            where T : PopupUI
        {
            milliseconds[name] = shown.Run(first: static () => Popups.Open<T>());
            atRest[name] = shown.BytesASecond();
        }
    }
}
