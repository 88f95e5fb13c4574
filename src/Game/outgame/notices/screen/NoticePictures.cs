using System.Runtime.CompilerServices;
using Engine;
using OutGame.Backend;

/// <summary>Shows the pictures of news: the game's own by their names, and all others from their web address.</summary>
sealed class NoticePictures
{
    const string Usual = "icons/news";
    const int MostBytes = 1 << 20,
        MostPixels = 1024;

    static readonly TimeSpan _longestWait = TimeSpan.FromSeconds(5);

    /// <summary>
    /// The pictures by their addresses. One that didn't come is removed, so that it is asked for again.
    /// </summary>
    readonly Dictionary<string, Task<Picture?>> _received = [];

    /// <summary>What each image is meant to show.</summary>
    readonly ConditionalWeakTable<Image, string> _wanted = [];

    /// <summary>
    /// Shows the picture from an address. Until it has come, and if it never does, a plain one takes its place.
    /// </summary>
    public static void Show(Image image, string address)
    {
        NoticePictures all = Game.Own<NoticePictures>();
        all._wanted.AddOrUpdate(image, address);
        Content content = Game.Of<Content>();
        image.picture = content.Find<Picture>(address) ?? content.Get<Picture>(Usual);
        if (PageOf(address) is { } page)
            all.Receive(image, address, page).Watch("getting a picture for the news");
    }

    async Task Receive(Image image, string address, Uri page)
    {
        if (!_received.TryGetValue(address, out Task<Picture?>? asked))
            _received[address] = asked = Load(page);
        Picture? picture = await asked;
        if (picture is null)
            _received.Remove(address);
        else if (image.IsAlive && _wanted.TryGetValue(image, out string? wanted) && wanted == address)
            image.picture = picture;
    }

    async Task<Picture?> Load(Uri page)
    {
        byte[]? file = await Game.Of<ServerConnection>()
            .Fetch(page, static moved => PageOf(moved.AbsoluteUri) is not null, MostBytes, _longestWait);
        if (file is null || !IsPicture(file))
            return null;
        ReceivedPictures pictures = Game.Of<ReceivedPictures>();
        Picture? picture = await pictures.Add(page.AbsoluteUri, file, MostPixels);
        // Perhaps old news have left no room for it.
        return picture is null && RemoveUnseen(pictures)
            ? await pictures.Add(page.AbsoluteUri, file, MostPixels)
            : picture;
    }

    /// <summary>Takes away the pictures that no image is meant to show any more. False when there are none.</summary>
    bool RemoveUnseen(ReceivedPictures pictures)
    {
        HashSet<string> wanted = [.. _wanted.Where(static one => one.Key.IsAlive).Select(static one => one.Value)];
        bool hasRemoved = false;
        foreach ((string address, Task<Picture?> asked) in _received)
            if (!wanted.Contains(address) && asked is { IsCompletedSuccessfully: true, Result: { } picture })
            {
                pictures.Remove(picture);
                _received.Remove(address);
                hasRemoved = true;
            }
        return hasRemoved;
    }

    /// <summary>
    /// Where a picture may be asked for: over an encrypted line, or from our own server. Nothing else that runs on this
    /// machine is asked.
    /// </summary>
    static Uri? PageOf(string address)
    {
        Uri? page = BackendEndpoints.Page(address);
        if (page is null || page.Scheme == Uri.UriSchemeHttps)
            return page;
        bool isOwn =
            Uri.Compare(
                page,
                new(BackendEndpoints.FunctionsBaseUrl),
                UriComponents.SchemeAndServer,
                UriFormat.Unescaped,
                StringComparison.OrdinalIgnoreCase
            ) == 0;
        return isOwn ? page : null;
    }

    /// <summary>Whether a file begins like a PNG or a JPEG. What the server calls it proves nothing.</summary>
    static bool IsPicture(ReadOnlySpan<byte> file) =>
        file.StartsWith((ReadOnlySpan<byte>)[0x89, (byte)'P', (byte)'N', (byte)'G'])
        || file.StartsWith((ReadOnlySpan<byte>)[0xFF, 0xD8, 0xFF]);
}
