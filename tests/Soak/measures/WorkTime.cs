using System.Diagnostics;
using System.Runtime.InteropServices;

/// <summary>
/// How long this thread has been working. On a busy machine a plain clock would also count the work of other programs.
/// </summary>
static class WorkTime
{
    const int OfThisThread = 3;

    public static double Milliseconds
    {
        get
        {
            // Other systems can't say how long a thread has worked, so a plain clock has to do.
            if (!OperatingSystem.IsLinux() || clock_gettime(OfThisThread, out Moment worked) != 0)
                return Stopwatch.GetTimestamp() * 1000.0 / Stopwatch.Frequency;
            return worked.Seconds * 1000.0 + worked.Nanoseconds / 1e6;
        }
    }

    [DllImport("libc")]
    static extern int clock_gettime(int clock, out Moment time);

    struct Moment
    {
        public nint Seconds,
            Nanoseconds;
    }
}
