using Engine;
using OutGame.Auth;
using OutGame.Backend;
using OutGame.Boot;

/// <summary>
/// For developers: each F12 lets the server announce something else, such as maintenance, as if somebody had changed it
/// there. The game tells the player in the camp, on the next floor or after the result. End wins the run.
/// </summary>
public sealed class ServerNoticeTryout : Tryout
{
    const string Turn = "tryout.serverNotice",
        Gate = StartupGateDto.FileName + ".json",
        Account = "accountStatusGet";

    static readonly IReadOnlyList<(string Function, string Answer)> _notices =
    [
        (Gate, """{"maintenance":true}"""),
        (Gate, """{"forceUpdate":true}"""),
        (Gate, """{"forceRestartRevision":1000000}"""),
        (Account, """{"ok":true,"data":{"uid":"<own>","status":"banned"}}"""),
    ];

    protected override void Created()
    {
        if (!Game.Application.IsDeveloper)
            return;
        On("server notice", Key.F12, Say);
        On("win", Key.End, static () => GameManager.Instance.GameClear());
    }

    void Say()
    {
        KeyValueStore settings = Game.Of<KeyValueStore>();
        int turn = settings.GetInt(Turn);
        // Each notice ends the game, so the next game has to know which one is next.
        settings.SetInt(Turn, (turn + 1) % _notices.Count);
        settings.Delete(StartupGateRuntimeMonitor.RevisionKey);
        settings.Flush();
        (string function, string answer) = _notices[turn];
        Game.Of<ServerConnection>().Line.Instead = new Dictionary<string, string>
        {
            [function] = answer.Replace("<own>", AuthRuntimeContext.Uid, StringComparison.Ordinal),
        };
        if (function == Account)
            AuthManager.Instance.ReverifyAccountStatusOnResumeAsync().Watch("server notice");
        else
            Run(StartupGateRuntimeMonitor.Co_CheckAtSafePoint("gateway_developer"));
    }
}
