namespace Engine;

public sealed class Contacts(Game game)
{
    internal Game Game => game;
    internal void Step() { }
}
