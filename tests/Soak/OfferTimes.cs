using System.Text.Json;
using Engine;
using OutGame.IAP;

/// <summary>What Zeriz's counter costs: the longest step of its first opening, with the picture, and what a second leaves behind while the same hour is shown.</summary>
static class OfferTimes
{
    const int Seconds = 5, StepsOfPicture = 2;

    [Trial("--offer-times", "measures how long an offer keeps the game waiting when it is first opened, and what it leaves behind while it is open")]
    public static int Measure()
    {
        using var camp = new OfferCamp();
        var seen = new SpriteList();
        camp.Learn();
        // He was at the gate before.
        DungeonEnterPopupUI other = Popups.Get<DungeonEnterPopupUI>();
        other.OpenForDungeonEntry(null);
        Play(1);
        other.Close();
        Play(1);
        camp.Driver.Ask(static async _ => { await LimitedPackageCampService.Offers.RefreshOfferStateForCurrentCampAsync(); return true; });
        Play(1);
        // The camp counts down what is there for a while, also behind it.
        long camps = Left();
        double opening = Play(1, static () => PopupCanvasManager.Instance?.OpenLimitedPackage("limited_package_startadventure"));
        bool isOpen = camp.Popup.IsOpen;
        Play(3);
        long own = Left() - camps;
        Console.WriteLine(JsonSerializer.Serialize(new { isOpen, openMilliseconds = Math.Round(opening, 1), bytesASecondAtRest = own, ofTheCamp = camps }));
        return isOpen && opening < 30 && own <= 0 ? 0 : 1;

        long Left()
        {
            long least = long.MaxValue;
            for (int second = 0; second < Seconds; second++)
            {
                long before = GC.GetAllocatedBytesForCurrentThread();
                Play(1);
                least = Math.Min(least, GC.GetAllocatedBytesForCurrentThread() - before);
            }
            return least;
        }

        // The longest step of it, in milliseconds.
        double Play(int seconds, Action? first = null)
        {
            double longest = 0;
            for (int step = 0; step < seconds * Clock.StepsPerSecond; step++)
            {
                double start = WorkTime.Milliseconds;
                if (step == 0) first?.Invoke();
                camp.Driver.Step();
                if (step % StepsOfPicture == 0)
                {
                    seen.Clear();
                    camp.Driver.Game.Screens.Draw(seen);
                }
                longest = Math.Max(longest, WorkTime.Milliseconds - start);
            }
            return longest;
        }
    }
}
