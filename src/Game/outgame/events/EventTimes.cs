using Engine;

/// <summary>Writes how long an event still lasts.</summary>
static class EventTimes
{
    public static string Left(long ms) =>
        ms <= 0 ? Game.Of<Texts>().Get("UI_Ended_Name") : Game.Of<Texts>().Format("time.left", new TimeLeft(ms));
}
