namespace Engine;

/// <summary>
/// What else a player has on his desk: other programs that text is copied from and to, a browser, and perhaps a place
/// for notices.
/// </summary>
public interface IDesktop
{
    /// <summary>The newest copied text of any program; empty when something else was copied.</summary>
    string Clipboard { get; set; }

    /// <summary>Without a place for notices nobody need be asked whether he wants any.</summary>
    bool CanTell { get; }

    /// <summary>
    /// A few words beside the player's other windows, for as long as the desktop likes. One that has no place for them
    /// says nothing.
    /// </summary>
    void Tell(string title, string text);

    /// <summary>Shows a page of the web in the player's browser; false when the system knows none.</summary>
    /// <param name="failed">A system may find out only later that no browser starts.</param>
    bool Open(Uri page, Action? failed = null);
}
