/// <summary>Gives a hero a blessing, and tells the giver what becomes of it.</summary>
public static class BlessingGift
{
    /// <param name="laid">
    /// Called at the moment when the player's decision takes effect, so that one save holds both. Also called if the
    /// giver is gone by then.
    /// </param>
    /// <param name="ended">
    /// Called once at the end, with whether the player has decided. Leaving the blessing behind is a decision, too.
    /// </param>
    /// <returns>
    /// Takes the blessing back. If the player has decided by then, that still counts and <paramref name="laid"/> is
    /// called, but <paramref name="ended"/> isn't.
    /// </returns>
    public static Action Give(
        this BlessBingoPopupController board,
        Player player,
        BlessInstance blessing,
        Action laid,
        Action<bool> ended
    )
    {
        bool isLaid = false;
        board.Confirmed += Confirm;
        board.Closed += End;
        board.Disabled += End;
        board.Open(player, blessing);
        return () =>
        {
            board.Closed -= End;
            board.Disabled -= End;
            board.Withdraw(blessing);
            board.Confirmed -= Confirm;
        };

        void Confirm()
        {
            isLaid = true;
            laid();
        }

        void End()
        {
            StopListening();
            ended(isLaid);
        }

        void StopListening()
        {
            board.Confirmed -= Confirm;
            board.Closed -= End;
            board.Disabled -= End;
        }
    }
}
