using Engine;

/// <summary>
/// Brings the baked pages to the graphics card while the rest of the game is still being read. One is unpacked while the
/// one before it is handed over, in the same two pieces of memory: eleven of their own took 180 MB.
/// </summary>
sealed unsafe class PicturePages
{
    readonly string[] _files;
    readonly byte[][] _rooms = [AtlasPage.Room(), AtlasPage.Room()];
    Task<AtlasPage> _next;

    public PicturePages(string baked)
    {
        _files = [.. AtlasPage.Files(baked)];
        // The first one needs no window.
        _next = Unpack(0);
    }

    public int Count => _files.Length;

    public void BringAll()
    {
        Gl.ActiveTexture(SpriteRenderer.FirstUnit);
        for (int number = 0; number < Count; number++)
        {
            AtlasPage page = _next.GetAwaiter().GetResult();
            if (number + 1 < Count) _next = Unpack(number + 1);
            fixed (byte* data = page.Pixels) Gl.TexSubImage3D(Gl.TextureArray, 0, 0, 0, ISurface.FreshPages + number, AtlasPage.Size, page.Height, 1, Gl.Rgba, Gl.Bytes, data);
        }
    }

    Task<AtlasPage> Unpack(int number) => Task.Run(() => GameFiles.Whole("pictures", () => AtlasPage.Read(File.ReadAllBytes(_files[number]), _rooms[number % _rooms.Length])));
}
