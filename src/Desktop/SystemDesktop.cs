using Engine;
using static SDL.SDL3;

/// <summary>The desktop around the window, which has to be open.</summary>
/// <param name="realAddress">Of a page on the game's own server, whose name no browser knows.</param>
sealed class SystemDesktop(Func<Uri, Uri> realAddress) : IDesktop
{
    public string Clipboard
    {
        get => SDL_GetClipboardText() ?? "";
        set
        {
            if (!SDL_SetClipboardText(value)) Log.Warning($"[desktop] nothing was copied: {SDL_GetError()}");
        }
    }

    public void Tell(string title, string text)
    {
        if (!OperatingSystem.IsLinux()) return;
        string name = Game.Of<Texts>().Get("game.name");
        // Its library is loaded with the first one, and nobody waits for that.
        Task.Run(() => DesktopNotices.Show(name, title, text)).Watch("a notice of the desktop");
    }

    public bool Open(Uri page)
    {
        // Other kinds of address can start any program.
        if (page.Scheme is not ("https" or "http")) throw new ArgumentException($"\"{page}\" is no page of the web.", nameof(page));
        if (SDL_OpenURL(realAddress(page).AbsoluteUri)) return true;
        Log.Warning($"[desktop] no browser opened: {SDL_GetError()}");
        return false;
    }
}
