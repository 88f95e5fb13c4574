/// <summary>For whoever gives a blessing and must know what has become of it.</summary>
public static class BlessingGift
{
    /// <param name="laid">
    /// In the same moment in which it counts, so that one save holds both. Told also when the giver is gone.
    /// </param>
    /// <param name="ended">Once, and whether it was laid. Leaving it behind is an answer too.</param>
    /// <returns>
    /// Takes it back. Only what the player has confirmed by then is still laid, and told; the end isn't.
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
