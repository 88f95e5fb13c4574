using System.Collections;
using Engine;
using OutGame.Auth;

/// <summary>The account of whoever tries something out in a scene that begins without the title.</summary>
static class TryoutAccount
{
    /// <summary>Reads his save, and waits until the server has given him an account.</summary>
    public static IEnumerator Co_Prepare()
    {
        SaveLoadDataManager.Instance.InitializeFromLocal();
        yield return Wait.Until(static () => AuthRuntimeContext.Uid.Length > 0);
    }
}
