/// <summary>Bytes that some play leaves behind.</summary>
static class Garbage
{
    /// <summary>The least of three times: when another test makes the runtime collect, the rest of this thread's buffer counts as used.</summary>
    public static long Of(Action play)
    {
        long least = long.MaxValue;
        for (int time = 0; time < 3; time++)
        {
            long before = GC.GetAllocatedBytesForCurrentThread();
            play();
            least = Math.Min(least, GC.GetAllocatedBytesForCurrentThread() - before);
        }
        return least;
    }
}
