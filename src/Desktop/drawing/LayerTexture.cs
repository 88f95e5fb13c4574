using Engine;

/// <summary>Square layers of pixels that one draw call can choose from.</summary>
interface ILayers
{
    /// <summary>Adds layers behind those that are there.</summary>
    void Grow(int by);

    void Put(int layer, int x, int y, int width, int height, ReadOnlySpan<byte> pixels);
}

/// <summary>The layers on the graphics card.</summary>
sealed unsafe class LayerTexture : ILayers
{
    const int Size = ISurface.PageSize;

    uint _texture,
        _reader;
    int _layers;

    /// <summary>A texture can't grow, so a new one takes its place, and the old layers are copied.</summary>
    public void Grow(int by)
    {
        uint old = _texture;
        int had = _layers;
        _layers += by;
        _texture = Gl.NewTexture(0, Gl.TextureArray);
        Gl.TexImage3D(Gl.TextureArray, 0, Gl.Rgba8, Size, Size, _layers, 0, Gl.Rgba, Gl.Bytes, null);
        if (had == 0)
            return;
        if (_reader == 0)
            fixed (uint* made = &_reader)
                Gl.GenFramebuffers(1, made);
        Gl.BindFramebuffer(Gl.ReadFramebuffer, _reader);
        for (int layer = 0; layer < had; layer++)
        {
            Gl.FramebufferTextureLayer(Gl.ReadFramebuffer, Gl.ColorAttachment, old, 0, layer);
            Gl.CopyTexSubImage3D(Gl.TextureArray, 0, 0, 0, layer, 0, 0, Size, Size);
        }
        Gl.BindFramebuffer(Gl.ReadFramebuffer, 0);
        Gl.DeleteTextures(1, &old);
    }

    public void Put(int layer, int x, int y, int width, int height, ReadOnlySpan<byte> pixels)
    {
        // The texture has been bound to this unit since it was made, and nothing else ever is.
        Gl.ActiveTexture(Gl.FirstUnit);
        fixed (byte* data = pixels)
            Gl.TexSubImage3D(Gl.TextureArray, 0, x, y, layer, width, height, 1, Gl.Rgba, Gl.Bytes, data);
    }
}
