/*
 * Plays 3,000 random moments on the popup where a blessing is placed on the board. In each moment
 * the test may open the popup, lets Move do one thing, advances the clock and has Check compare
 * the hero's blessings, the saved board and the slots on screen. Afterwards it closes what is left
 * and expects the clock to run again. One chance object feeds both the loop and Move, so a draw
 * added anywhere shifts the ones behind it.
 */
using System.Numerics;
using Engine;
using Xunit;

/// <summary>Two fingers that know nothing of the rules lift, drop, confirm and close at any moment.</summary>
public sealed class RestlessHandsTests
{
    const int Moments = 3_000;

    [Fact]
    public void No_blessing_is_lost_or_doubled_and_play_goes_on()
    {
        using var game = new BoardGame();
        IChance chance = new SeededChance(30);
        BlessBingoPopupController screen = PopupCanvasManager.Instance.blessBingoPopupController;
        BlessBingoPopup view = screen.view;
        Bless[] all = [.. game.Driver.Content.All<Bless>()];
        game.Board.Curses.InitializeCursedSlots([2, 6]);
        int confirmed = 0,
            closed = 0,
            opened = 0;
        screen.Confirmed += () => confirmed++;
        screen.Closed += () => closed++;
        for (int moment = 0; moment < Moments; moment++)
        {
            // A closed popup is opened again at once; an open one gets a further blessing in about
            // one moment of sixty, so openings can pile up.
            if (!view.IsOpen || chance.Next(0, 60) == 0)
            {
                screen.Open(game.Hero, new(chance.Pick(all), 1));
                opened++;
            }
            Move(game, view, chance);
            if (chance.Next(0, 8) == 0)
                game.Driver.Run(chance.Part());
            else
                game.Driver.Step();
            Check(game, view);
        }
        // The details stop the clock too, and closing the board popup in the loop below isn't
        // aimed at them.
        Popups.Get<BlessInfoPopup>().Close();
        // Blessings that still wait come one after the other.
        for (int left = 0; left <= opened && game.Driver.Game.Clock.Scale == 0; left++)
        {
            // Half a second lets the next waiting blessing open. The bound of opened + 1 passes
            // ends the loop even if the clock never starts again.
            screen.Close();
            game.Driver.Run(0.5f);
        }
        Check(game, view);
        Assert.Equal(1, game.Driver.Game.Clock.Scale);
        // Without a minimum of confirmations the test could pass although the fingers never got a
        // blessing placed.
        Assert.True(confirmed > 20 && closed >= confirmed, $"{opened} opened, {confirmed} confirmed, {closed} closed");
    }

    /// <summary>Does whatever a finger can do, and now and then what the game itself does.</summary>
    static void Move(BoardGame game, BlessBingoPopup view, IChance chance)
    {
        // The place where the new blessing waits is touched more often than others.
        Component[] places =
        [
            .. view.CurrentBoard.slots,
            view.SourceBlessSlot,
            view.SourceBlessSlot,
            view.SourceBlessSlot,
            view.RemoveSlot,
            view.ConfirmButton,
        ];
        (int finger, Vector2 place) = (chance.Next(0, 2), PlaceOf(chance.Pick(places)));
        // Cases are tried in order, so "< 16" means 6 to 15: ten chances in forty to move, against
        // six each to press and to lift.
        switch (chance.Next(0, 40))
        {
            case < 6:
                game.Driver.Game.Screens.Down(finger, place);
                break;
            case < 16:
                game.Driver.Game.Screens.Move(finger, place);
                break;
            case < 22:
                game.Driver.Game.Screens.Up(finger, place);
                break;
            case < 30:
                game.Driver.Drag(place, PlaceOf(chance.Pick(places)), 0.05f);
                break;
            case < 35:
                game.Driver.Click(view.ConfirmButton);
                break;
            case 35:
                game.Driver.Game.Screens.Lose(finger);
                break;
            case 36:
                PopupCanvasManager.Instance.blessBingoPopupController.Close();
                break;
            // When the guard fails, the default runs instead, so a forced close comes about once
            // in 160 moments.
            case 37 when chance.Next(0, 4) == 0:
                UIManager.Instance.ForceCloseAll();
                break;
            case 38 when chance.Next(0, 4) == 0:
                game.Board.Curses.AddRandomCursedSlots(1);
                break;
            default:
                Popups.Get<BlessInfoPopup>().Close();
                break;
        }
    }

    static void Check(BoardGame game, BlessBingoPopup view)
    {
        // What the hero has lies on the board, once.
        Assert.Equal(
            game.Owned.MyArtifacts.Keys.Order(),
            game.Save.Runtime.bingo3x3.Where(slot => !string.IsNullOrEmpty(slot)).Order()
        );
        // A tap opens the details, which another one closes.
        Assert.Equal(
            view.Object.IsActive || Popups.Get<BlessInfoPopup>().Object.IsActive,
            game.Driver.Game.Clock.Scale == 0
        );
        // While the popup is shut or its slots take no presses, only the two checks above count.
        if (!view.IsOpen || !view.CurrentBoard.slots[0].TakesPresses)
            return;
        // On the screen each of them is somewhere, once, and so is the new one.
        List<BlessInstance> seen =
        [
            .. view
                .CurrentBoard.slots.Append(view.SourceBlessSlot)
                .Append(view.RemoveSlot)
                .Select(slot => slot.GetCurrentBless())
                .OfType<BlessInstance>(),
        ];
        // A blessing in the hand is counted from the dragged icon.
        if (DraggableIcon.Instance is { IsShown: true, face: { } hand })
            seen.Add(hand.GetCurrentBless());
        // Two checks in one: with 4 owned, 5 must be seen and all 5 distinct. A lost one gives (5,
        // 4) against (4, 4), a doubled one (5, 6) against (6, 5).
        Assert.Equal((game.Owned.MyArtifacts.Count + 1, seen.Count), (seen.Count, seen.Distinct().Count()));
    }

    static Vector2 PlaceOf(Component element) => element.Object.Get<Box>().AreaOnCanvas.Middle;
}
