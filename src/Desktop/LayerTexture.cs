using Engine;

/// <summary>Square layers of pixels that one draw call can choose from.</summary>
interface ILayers
{
    /// <summary>More of them behind those that are there.</summary>
    void Grow(int by);

    void Put(int layer, int x, int y, int width, int height, ReadOnlySpan<byte> pixels);
}

/// <summary>Those on the graphics card.</summary>
sealed unsafe class LayerTexture : ILayers
{
    const int Size = ISurface.PageSize,
        ReadFramebuffer = 0x8CA8,
        ColorAttachment = 0x8CE0;

    uint _texture,
        _reader;
    int _layers;

    /// <summary>The card can't make a texture longer, so there is a new one, and the old layers are copied.</summary>
    public void Grow(int by)
    {
        (uint old, int had) = (_texture, _layers);
        _texture = SpriteRenderer.Texture(0, Gl.TextureArray);
        Gl.TexImage3D(Gl.TextureArray, 0, Gl.Rgba8, Size, Size, _layers += by, 0, Gl.Rgba, Gl.Bytes, null);
        if (had == 0)
            return;
        uint reader = _reader;
        if (reader == 0)
            Gl.GenFramebuffers(1, &reader);
        Gl.BindFramebuffer(ReadFramebuffer, _reader = reader);
        for (int layer = 0; layer < had; layer++)
        {
            Gl.FramebufferTextureLayer(ReadFramebuffer, ColorAttachment, old, 0, layer);
            Gl.CopyTexSubImage3D(Gl.TextureArray, 0, 0, 0, layer, 0, 0, Size, Size);
        }
        Gl.BindFramebuffer(ReadFramebuffer, 0);
        Gl.DeleteTextures(1, &old);
    }

    public void Put(int layer, int x, int y, int width, int height, ReadOnlySpan<byte> pixels)
    {
        Gl.ActiveTexture(SpriteRenderer.FirstUnit);
        fixed (byte* data = pixels)
            Gl.TexSubImage3D(Gl.TextureArray, 0, x, y, layer, width, height, 1, Gl.Rgba, Gl.Bytes, data);
    }
}
