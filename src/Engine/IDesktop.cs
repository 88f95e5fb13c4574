namespace Engine;

/// <summary>What else a player has on his desk: other programs that text is copied from and to, and a browser.</summary>
public interface IDesktop
{
    /// <summary>The newest copied text of any program; empty when something else was copied.</summary>
    string Clipboard { get; set; }

    /// <summary>Shows a page of the web in the player's browser; false when the system knows none.</summary>
    bool Open(Uri page);
}
