using System.Diagnostics.CodeAnalysis;
using Engine;

namespace OutGame.Auth;

/// <summary>Whose game this is.</summary>
public sealed class AuthRuntimeContext
{
    public static AuthRuntimeContext Instance => Game.Own<AuthRuntimeContext>();

    /// <summary>Null while nobody is signed in.</summary>
    public AuthResult? CurrentAuth { get; private set; }

    public bool HasSession => CurrentAuth is not null;
    public string? FirebaseUid => CurrentAuth?.FirebaseUser?.UserId;
    public string? LegacyPlayerId => CurrentAuth?.LegacyPlayerId;

    /// <summary>Never makes one.</summary>
    public static bool TryGetExisting([NotNullWhen(true)] out AuthRuntimeContext? context) => (context = Game.Find<AuthRuntimeContext>()) is not null;

    public void SetSession(AuthResult? auth) => CurrentAuth = auth;
    public void ClearSession() => CurrentAuth = null;
}
