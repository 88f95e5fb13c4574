namespace Server;

/// <summary>
/// How a player is shown in a ranking. This is stored with the score, so that a ranking can be read without opening a
/// hundred accounts.
/// </summary>
/// <param name="Points">The score as text.</param>
sealed record ShownPlayer(string Name, string Avatar, string Frame, string Points)
{
    const char Between = '\n';

    /// <summary>The name comes last, so that no character in it can change how the other parts are read.</summary>
    public string Text => string.Join(Between, Points, Avatar, Frame, Name);

    public static ShownPlayer Of(Account account, string points)
    {
        PlayerFace face = PlayerFace.Of(account);
        return new(face.name, face.avatar, face.frame, points);
    }

    /// <param name="text">The stored text. In the oldest scores of the raid it is only the points.</param>
    public static ShownPlayer Read(string text) =>
        text.Split(Between, 4) is [var points, var avatar, var frame, var name]
            ? new(name, avatar, frame, points)
            : new("", "", "", text);
}
