/// <summary>
/// Keeps the garbage collector from running until the first picture is shown. Nearly everything that is made until then
/// stays, and looking through it again and again would cost a tenth of a second.
/// </summary>
static class MemoryOfStart
{
    /// <summary>
    /// A start allocates some 45 MB; this is half as much again. Large objects are the smaller part of it.
    /// </summary>
    const long All = 72 << 20,
        LongPieces = 16 << 20;

    /// <summary>Call it early: it is quick as long as little has been allocated.</summary>
    public static void Hold() => GC.TryStartNoGCRegion(All, LongPieces);

    public static void LetGo()
    {
        try
        {
            GC.EndNoGCRegion();
        }
        catch (InvalidOperationException) { } // The start needed more, and the collector runs again already.
    }
}
