/// <summary>Bytes that some play leaves behind.</summary>
static class Garbage
{
    const int Times = 3,
        MostTimes = 12,
        WaitMilliseconds = 20;

    /// <summary>
    /// The least of some times: when another test makes the runtime collect, the rest of this thread's buffer counts as
    /// used, and what was begun before may still be on its way beside the game.
    /// </summary>
    public static long Of(Action play)
    {
        long least = long.MaxValue;
        for (int time = 0; time < Times || (least > 0 && time < MostTimes); time++)
        {
            if (time >= Times)
                Thread.Sleep(WaitMilliseconds);
            long before = GC.GetAllocatedBytesForCurrentThread();
            play();
            least = Math.Min(least, GC.GetAllocatedBytesForCurrentThread() - before);
        }
        return least;
    }
}
