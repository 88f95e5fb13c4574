using Engine;

/// <summary>
/// What the player reads when something has ended. It is made at that moment, since the run is cleared away before he
/// reads it, and nothing changes it later. A new kind of result is a record like <see cref="RunResult"/>, a
/// <see cref="ResultView{T}"/> and that view's box in run-result.xml.
/// </summary>
public abstract record ShownResult
{
    /// <summary>The hero in the skin that he wears. Without one, the view shows its usual hero.</summary>
    public Picture? Hero { get; init; } =
        GameManager.Instance.ActivePlayer?.Object.GetInChildren<Figure>(alsoInactive: true)?.picture;

    /// <summary>The circle closes for it, also where another cover hides the game already.</summary>
    internal virtual bool ClosesCircle => false;

    internal abstract ResultView ViewIn(ResultPanel panel);
}
