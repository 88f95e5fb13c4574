using Engine;

/// <summary>
/// Brings the baked pages to the graphics card. The first picture waits only for those that are seen on it; the others
/// follow, one with each picture.
/// </summary>
sealed class PicturePages
{
    readonly Lazy<AtlasPage>?[] _waiting;
    int _left;

    public PicturePages(string baked)
    {
        Lazy<AtlasPage>[] pages = [.. AtlasPage.Files(baked).Select(file => new Lazy<AtlasPage>(() => GameFiles.Whole("pictures", () => AtlasPage.Read(File.ReadAllBytes(file)))))];
        (_waiting, _left) = ([.. pages], pages.Length);
        // One after the other, since the cores have more to do while the game starts.
        Task.Run(() => { foreach (Lazy<AtlasPage> page in pages) _ = page.Value; });
    }

    public int Count => _waiting.Length;

    public void BringSeen(SpriteList sprites)
    {
        if (_left == 0) return;
        foreach (ref readonly SpriteRecord sprite in sprites.Sprites)
            if (sprite.Page < _waiting.Length) Bring(sprite.Page);
    }

    public void BringNext()
    {
        if (_left > 0 && Array.FindIndex(_waiting, page => page is { IsValueCreated: true }) is >= 0 and var next) Bring(next);
    }

    unsafe void Bring(int number)
    {
        if (_waiting[number] is not { } waiting) return;
        AtlasPage page = waiting.Value;
        _waiting[number] = null;
        _left--;
        Gl.ActiveTexture(SpriteRenderer.FirstUnit);
        fixed (byte* data = page.Pixels) Gl.TexSubImage3D(Gl.TextureArray, 0, 0, 0, ISurface.FreshPages + number, AtlasPage.Size, page.Height, 1, Gl.Rgba, Gl.Bytes, data);
    }
}
