using System.Numerics;
using Engine;

/// <summary>Listens for any key, click or touch, anywhere on the screen.</summary>
sealed class AnyPress : IDisposable
{
    readonly Input _input = Game.Of<Input>();

    public AnyPress()
    {
        _input.PointerDown += Touch;
        _input.KeyPressed += Press;
    }

    public bool IsThere { get; private set; }

    public void Forget() => IsThere = false;

    /// <summary>Waits for a press, but no longer than this time.</summary>
    public Wait OrAfter(float seconds) => Wait.While(() => !IsThere, seconds);

    public void Dispose()
    {
        _input.PointerDown -= Touch;
        _input.KeyPressed -= Press;
    }

    void Touch(int pointer, Vector2 place) => IsThere = true;

    void Press(Key key) => IsThere = true;
}
