using System.Collections;
using System.Numerics;
using Engine;

/// <summary>Somebody has pressed a key or touched the screen, wherever that was.</summary>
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

    public IEnumerator Co_WaitOr(float seconds)
    {
        Clock clock = Game.Current.Clock;
        for (double end = clock.RealTime + seconds; !clock.IsRealOver(end) && !IsThere; )
            yield return null;
    }

    public void Dispose()
    {
        _input.PointerDown -= Touch;
        _input.KeyPressed -= Press;
    }

    void Touch(int pointer, Vector2 place) => IsThere = true;

    void Press(Key key) => IsThere = true;
}
