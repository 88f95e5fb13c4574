using System.Runtime.InteropServices;

/// <summary>
/// At the first thing that it dislikes, such as a missing driver, X would end the program without a word to the player.
/// The calls that failed tell it too.
/// </summary>
static unsafe class XErrors
{
    public static void Survive()
    {
        if (!OperatingSystem.IsLinux() || !NativeLibrary.TryLoad("libX11.so.6", out nint x))
            return;
        (
            (delegate* unmanaged<delegate* unmanaged<nint, nint, int>, nint>)
                NativeLibrary.GetExport(x, "XSetErrorHandler")
        )(&Ignore);
    }

    [UnmanagedCallersOnly]
    static int Ignore(nint display, nint problem) => 0;
}
