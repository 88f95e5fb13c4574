namespace Engine;

public sealed class Tweens(Game game)
{
    internal Game Game => game;
    internal void Step() { }
}
