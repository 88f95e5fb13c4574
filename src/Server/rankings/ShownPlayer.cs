namespace Server;

/// <summary>
/// What a board tells others of a player. It is written with his score, so that nobody has to read a hundred accounts.
/// </summary>
/// <param name="Points">The player's score as others read it.</param>
sealed record ShownPlayer(string Name, string Avatar, string Frame, string Points)
{
    const char Between = '\n';

    /// <summary>The name comes last: whatever a player has put into it, the others are read right.</summary>
    public string Text => string.Join(Between, Points, Avatar, Frame, Name);

    public static ShownPlayer Of(Account account, string points)
    {
        PlayerFace face = PlayerFace.Of(account);
        return new(face.name, face.avatar, face.frame, points);
    }

    /// <param name="text">The oldest scores of the border hold only their points.</param>
    public static ShownPlayer Read(string text) =>
        text.Split(Between, 4) is [var points, var avatar, var frame, var name]
            ? new(name, avatar, frame, points)
            : new("", "", "", text);
}
