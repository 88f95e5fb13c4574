/// <summary>
/// Nearly everything that is made until the first picture stays. To look through it again and again would hold that up
/// by a tenth of a second.
/// </summary>
static class MemoryOfStart
{
    /// <summary>Some 45 MB, and half as much again. Of this, long pieces are the smaller part.</summary>
    const long All = 72 << 20,
        LongPieces = 16 << 20;

    /// <summary>Quickly done as long as there is nothing yet.</summary>
    public static void Hold() => GC.TryStartNoGCRegion(All, LongPieces);

    public static void LetGo()
    {
        try
        {
            GC.EndNoGCRegion();
        }
        catch (InvalidOperationException) { } // More was needed than it had room for.
    }
}
