using Engine;

namespace OutGame.Auth;

/// <summary>Marks that one start of the game leaves for the next.</summary>
static class SignInMarks
{
    /// <summary>The player wants to choose himself how he signs in. Only others who build on the game set it.</summary>
    public const string SkipOnce = "auth_skip_auto_sign_in_once";

    /// <summary>The player has to prove with his login who he is.</summary>
    public const string MustProve = "auth_manual_reauth_required";

    static KeyValueStore Store => Game.Of<KeyValueStore>();

    public static bool IsSet(string mark) => Store.GetInt(mark) == 1;

    public static void Set(string mark)
    {
        Store.SetInt(mark, 1);
        Store.Flush();
    }

    /// <summary>Removes the mark. True when it was set.</summary>
    public static bool Take(string mark)
    {
        bool wasSet = IsSet(mark);
        Store.Delete(mark);
        Store.Flush();
        return wasSet;
    }

    /// <summary>Removes them all: the player is in, or has left his account.</summary>
    public static void Clear()
    {
        Store.Delete(SkipOnce);
        Store.Delete(MustProve);
        Store.Flush();
    }
}
