/*
 * One developer key both enters and leaves hero practice, and the game's state decides which a
 * press does.
 */
using Engine;

/// <summary>For developers: P in the camp lets the next hero practise, and P there leads back.</summary>
public sealed class PracticeTryout : Tryout
{
    int _next;

    protected override void Created()
    {
        if (Game.Application.IsDeveloper)
            On("practise", Key.P, Go);
    }

    void Go()
    {
        GameManager game = GameManager.Instance;
        if (game.onTransition)
            return;
        if (game.IsCharacterPracticeActive)
        {
            game.RequestExitCharacterPractice();
            return;
        }
        // Sorting keeps the turn of heroes the same whatever order the content comes in. The
        // remainder wraps the growing counter: with three heroes, presses pick 0, 1, 2, then 0.
        PlayerType[] heroes = [.. Game.Of<Content>().All<PlayerData>().Select(hero => hero.playerType).Order()];
        game.RequestEnterCharacterPractice(
            heroes[_next++ % heroes.Length],
            CharacterPracticeReturnTarget.CharacterInfo,
            pickupBanner: null,
            skinIndex: -1
        );
    }
}
