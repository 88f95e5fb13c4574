/*
 * Keeps the ids of the signed-in account in one object held by the current game, which Instance
 * finds there or creates on first use.
 */
using Engine;

namespace OutGame.Auth;

/// <summary>Who is signed in.</summary>
public partial class AuthRuntimeContext
{
    /// <summary>Null while nobody is signed in.</summary>
    public string? FirebaseUid { get; set; }
    public string? LegacyPlayerId { get; set; }

    public static AuthRuntimeContext Instance
    {
        get
        {
            if (Game.Find<AuthRuntimeContext>() is { } known) return known;
            var context = new AuthRuntimeContext();
            Game.Current.Add(context);
            return context;
        }
    }
}
