namespace OutGame.Auth;

/// <summary>
/// For everything that remembers something of the account that plays. If it is a manager, or was made by
/// <see cref="Engine.Game.Own{T}()"/>, the game finds it by this interface: it has to stand in no list.
/// </summary>
public interface IForgetsAccount
{
    /// <summary>Called when another account plays from now on. Its player must see nothing of this one.</summary>
    void ForgetAccount();
}

/// <summary>
/// For answers of the server, which are also out of date when the same player has played on another device. A
/// <see cref="Backend.ReadCache{TResp}"/> does all this by itself.
/// </summary>
public interface IForgetsAnswers : IForgetsAccount
{
    void ForgetAnswers();

    void IForgetsAccount.ForgetAccount() => ForgetAnswers();
}
