using System.ComponentModel;
using System.Diagnostics;
using Engine;
using static SDL.SDL3;

/// <summary>The clipboard, notices and browser of the player's desktop. The window has to be open.</summary>
/// <param name="realAddress">
/// Turns the address of a page on the game's own server, which no browser knows, into one that it can open.
/// </param>
sealed class SystemDesktop(Func<Uri, Uri> realAddress) : IDesktop
{
    const int LongestStartSeconds = 10;

    public string Clipboard
    {
        get => SDL_GetClipboardText() ?? "";
        set
        {
            if (!SDL_SetClipboardText(value))
                Log.Warning($"[desktop] nothing was copied: {SDL_GetError()}");
        }
    }

    public bool CanTell => OperatingSystem.IsLinux() && DesktopNotices.HavePlace;

    public void Tell(string title, string text)
    {
        if (!CanTell)
            return;
        string name = Game.Of<Texts>().Get("game.name");
        // The first notice loads a library, and no step of the game waits for that.
        Task.Run(() => DesktopNotices.Show(name, title, text)).Watch("a notice of the desktop");
    }

    public bool Open(Uri page, Action? failed = null)
    {
        // Other kinds of address can start any program.
        if (page.Scheme is not ("https" or "http"))
            throw new ArgumentException($"\"{page}\" is no page of the web.", nameof(page));
        string address = realAddress(page).AbsoluteUri;
        if (OperatingSystem.IsLinux())
            return OpenOnLinux(address, failed);
        if (SDL_OpenURL(address))
            return true;
        Log.Warning($"[desktop] no browser opened: {SDL_GetError()}");
        return false;
    }

    /// <summary>SDL reports success once xdg-open has started, even where there is no browser.</summary>
    static bool OpenOnLinux(string address, Action? failed)
    {
        try
        {
            Process opener = Process.Start("xdg-open", [address])!; // Null comes only from a shell.
            Follow(opener, failed).Watch("opening a page");
            return true;
        }
        catch (Win32Exception problem)
        {
            Log.Warning($"[desktop] no browser opened: {problem.Message}");
            return false;
        }
    }

    static async Task Follow(Process opener, Action? failed)
    {
        using (opener)
        {
            // The opener may stay as long as the browser does, so it is followed only for its first seconds.
            using var patience = new CancellationTokenSource(TimeSpan.FromSeconds(LongestStartSeconds));
            await opener.WaitForExitAsync(patience.Token);
            if (opener.ExitCode == 0)
                return;
            Log.Warning($"[desktop] no browser opened: xdg-open ended with {opener.ExitCode}");
            failed?.Invoke();
        }
    }
}
