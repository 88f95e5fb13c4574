namespace Engine;

/// <summary>
/// What the player's desktop offers beside the game: a clipboard that is shared with other programs, a browser, and
/// perhaps a place for notifications.
/// </summary>
public interface IDesktop
{
    /// <summary>The newest copied text of any program; empty when something else was copied.</summary>
    string Clipboard { get; set; }

    /// <summary>
    /// Whether notifications can be shown. If not, there is no need to ask the player whether he wants any.
    /// </summary>
    bool CanTell { get; }

    /// <summary>
    /// Shows a short notification for as long as the desktop likes. Does nothing on a desktop without a place for them.
    /// </summary>
    void Tell(string title, string text);

    /// <summary>Shows a page of the web in the player's browser; false when the system knows none.</summary>
    /// <param name="failed">A system may find out only later that no browser starts.</param>
    bool Open(Uri page, Action? failed = null);
}
