/// <summary>
/// Somebody needs the screen covered, until he lets go. Others who are done sooner leave it to him, or the player would
/// see how a place is rebuilt.
/// </summary>
public sealed class CoverHold(TransitionCanvasManager covers) : IDisposable
{
    /// <summary>Lets go, and opens the cover that is seen, as soon as nobody else needs it.</summary>
    public void Open(TransitionType preferred, float duration = -1)
    {
        Dispose();
        covers.TryOpen(covers.SeenOr(preferred), duration);
    }

    public void Dispose() => covers.LetGo(this);
}
