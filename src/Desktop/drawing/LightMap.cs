using System.Numerics;
using Engine;

/// <summary>
/// How bright each place of the window is: a small picture into which all lights are drawn before the sprites. The
/// shader then multiplies sprites that are `Lit` by it.
/// </summary>
sealed unsafe class LightMap
{
    /// <summary>Where the shader finds this texture. The pictures lie on the first unit.</summary>
    public const int Unit = 1;

    /// <summary>Light is soft, so few pixels are enough for it.</summary>
    const float UnitsPerPixel = 4;
    const int MostPixels = 2048;

    uint _texture,
        _target;
    int _width,
        _height;

    /// <summary>Call it once there is a window.</summary>
    public void Begin()
    {
        uint target;
        _texture = Gl.NewTexture(Unit, Gl.Texture2D);
        Gl.GenFramebuffers(1, &target);
        Gl.BindFramebuffer(Gl.Framebuffer, _target = target);
        Gl.FramebufferTexture2D(Gl.Framebuffer, Gl.ColorAttachment, Gl.Texture2D, _texture, 0);
        Gl.BindFramebuffer(Gl.Framebuffer, 0);
    }

    /// <param name="window">In units of the canvas.</param>
    public void Resize(Vector2 window)
    {
        (int width, int height) = (Pixels(window.X), Pixels(window.Y));
        if ((width, height) == (_width, _height))
            return;
        (_width, _height) = (width, height);
        Gl.ActiveTexture(Gl.FirstUnit + Unit);
        Gl.BindTexture(Gl.Texture2D, _texture);
        Gl.TexImage2D(Gl.Texture2D, 0, Gl.Rgba8, width, height, 0, Gl.Rgba, Gl.Bytes, null);

        static int Pixels(float units) => Math.Min((int)(units / UnitsPerPixel), MostPixels);
    }

    /// <summary>What is drawn from here on goes into the map, over the colour of the dark.</summary>
    public void BeginDrawing(Color dark)
    {
        // A texture must not be read while it is drawn into.
        Gl.ActiveTexture(Gl.FirstUnit + Unit);
        Gl.BindTexture(Gl.Texture2D, 0);
        Gl.BindFramebuffer(Gl.Framebuffer, _target);
        Gl.Viewport(0, 0, _width, _height);
        Gl.ClearColor(dark.R, dark.G, dark.B, 1);
        Gl.Clear(Gl.ColorBit);
        // Mixed and not added: near a torch a blue floor turns orange, not white.
        Gl.BlendFunc(Gl.One, Gl.OneMinusSourceAlpha);
    }

    public void EndDrawing()
    {
        Gl.BindFramebuffer(Gl.Framebuffer, 0);
        Gl.BindTexture(Gl.Texture2D, _texture);
    }
}
