using System.Net.Http.Headers;
using System.Text;
using Microsoft.AspNetCore.Hosting.Server;
using Microsoft.AspNetCore.TestHost;
using Microsoft.Extensions.DependencyInjection;
using Server;

/// <summary>A guest who asks a server without the game in between, so he can also lie.</summary>
sealed class TestPlayer(HttpClient http)
{
    public static readonly WireJson Json = new();

    public IdentitySignInResponse Identity { get; private set; } = new();

    /// <summary>What his device knows of the server's copy.</summary>
    public SaveCopyMark? Save { get; set; }

    /// <param name="number">Another one is another player.</param>
    public static async Task<TestPlayer> SignIn(HttpClient http, int number = 1)
    {
        var player = new TestPlayer(http);
        player.Identity = await player.Ask<IdentitySignInResponse>(
            "identitySignInGuest",
            new IdentitySignInRequest { secret = Secret(number) }
        );
        return player;
    }

    public static Task<TestPlayer> SignIn(GameServer server, int number = 1) =>
        SignIn(
            server.Host.Services.GetRequiredService<IServer>() is TestServer inMemory
                ? inMemory.CreateClient()
                : new HttpClient { BaseAddress = server.Address },
            number
        );

    /// <summary>By which the server knows the device of that player.</summary>
    public static string Secret(int number) => number.ToString("X64");

    public async Task<T> Ask<T>(string function, object? asked = null)
        where T : class
    {
        (int status, string text) = await Send(
            function,
            asked is null ? "" : Encoding.Latin1.GetString(Encoding.UTF8.GetBytes(Json.Write(asked)))
        );
        // A server that can't reach its accounts just now answers without a text.
        if (text.Length == 0)
            throw new InvalidOperationException($"{status}");
        BackendEnvelope<T> answer = Json.Read<BackendEnvelope<T>>(text);
        return answer.ok ? answer.data : throw new InvalidOperationException($"{status} {answer.error?.code}");
    }

    /// <summary>Earns coins by a function that only tests have.</summary>
    public Task<TestEarnResponse> Earn(int coins, string key = "", string version = "") =>
        Ask<TestEarnResponse>(
            "testEarn",
            new TestEarnRequest
            {
                idempotencyKey = key,
                coins = coins,
                version = version,
            }
        );

    /// <param name="body">A letter for each byte.</param>
    /// <param name="token">Null for his own.</param>
    public async Task<(int Status, string Text)> Send(
        string function,
        string body,
        string? token = null,
        string method = "POST",
        string? host = null
    )
    {
        Uri address = new(http.BaseAddress, "/" + function);
        using var request = new HttpRequestMessage(new HttpMethod(method), address)
        {
            Content = new ByteArrayContent(Encoding.Latin1.GetBytes(body)),
        };
        request.Headers.Authorization = new AuthenticationHeaderValue("Bearer", token ?? Identity.idToken);
        request.Headers.Host = host;
        if (Save is not null)
            request.Headers.Add("X-Game-Save", Save.ToString());
        using HttpResponseMessage answer = await http.SendAsync(request);
        return ((int)answer.StatusCode, await answer.Content.ReadAsStringAsync());
    }
}
