/*
 * Plays several steps in a row; zero or less plays none.
 */
using Engine;

static class GameSteps
{
    public static void Step(this Game game, int times)
    {
        for (int i = 0; i < times; i++)
            game.Step();
    }
}
