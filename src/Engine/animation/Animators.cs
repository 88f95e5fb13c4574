namespace Engine;

public sealed class Animators(Game game)
{
    internal Game Game => game;
    internal void Step() { }
}
