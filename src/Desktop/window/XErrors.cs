using System.Runtime.InteropServices;

/// <summary>
/// At its first error, such as a missing driver, X would end the program without a word to the player. So its errors
/// are ignored: the calls that fail report them too.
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
