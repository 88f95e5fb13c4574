using Engine;

namespace OutGame.Auth;

/// <summary>Tells that a page is open in the browser, and lets the player change his mind.</summary>
public sealed class LoginWait : Component
{
    public required Button back;

    public static LoginWait Show(Action onBack)
    {
        LoginWait wait = Game.Of<Content>().Get<Template>("login-wait").Copy().Need<LoginWait>();
        wait.back.Clicked += onBack;
        return wait;
    }

    public void Hide()
    {
        // The change to another scene may have destroyed it.
        if (IsAlive)
            Object.Destroy();
    }
}
