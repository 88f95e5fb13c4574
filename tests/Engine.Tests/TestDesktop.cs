/*
 * Plays the desktop for a test: calls only fill lists, and what the game is told of a browser is
 * set by the test.
 */
using Engine;

/// <summary>Remembers what was copied, told and opened.</summary>
public sealed class TestDesktop : IDesktop
{
    public string Clipboard { get; set; } = "";
    public List<string> Told { get; } = [];
    public List<Uri> Opened { get; } = [];
    public bool HasBrowser { get; set; } = true;
    public bool CanTell { get; set; } = true;

    public void Tell(string title, string text) => Told.Add($"{title}: {text}");

    public bool Open(Uri page, Action? failed = null)
    {
        // The page is noted even without a browser; then the answer is false, and failed stays
        // uncalled.
        Opened.Add(page);
        return HasBrowser;
    }
}
