using System.Net.Http.Headers;
using System.Text;
using Engine;
using Microsoft.AspNetCore.Hosting.Server;
using Microsoft.AspNetCore.TestHost;
using Microsoft.Extensions.DependencyInjection;
using Server;

/// <summary>A guest who asks a server without the game in between, so he can also lie.</summary>
sealed class TestPlayer(HttpClient http, char secret = 'A')
{
    public static readonly WireJson Json = new();

    public IdentitySignInResponse Identity { get; private set; } = new();

    public static Task<GameServer> Server(ServerSettings settings) => GameServer.Start(settings, host => host.UseTestServer());

    public static async Task<TestPlayer> SignIn(GameServer server, char secret = 'A')
    {
        HttpClient http = server.Host.Services.GetRequiredService<IServer>() is TestServer inMemory ? inMemory.CreateClient() : new HttpClient { BaseAddress = server.Address };
        var player = new TestPlayer(http, secret);
        player.Identity = await player.Ask<IdentitySignInResponse>("identitySignInGuest", new IdentitySignInRequest { secret = new string(player.Secret, 64) });
        return player;
    }

    char Secret => secret;

    public async Task<T> Ask<T>(string function, object? asked = null) where T : class
    {
        (int status, string text) = await Send(function, asked is null ? "" : Json.Write(asked));
        BackendEnvelope<T> answer = Json.Read<BackendEnvelope<T>>(text)!; // The server never says null.
        return answer.ok ? answer.data! : throw new InvalidOperationException($"{status} {answer.error?.code}"); // A granted request has its data.
    }

    /// <param name="token">Null for his own.</param>
    public async Task<(int Status, string Text)> Send(string function, string body, string? token = null, string method = "POST", string? host = null)
    {
        Uri address = new(http.BaseAddress!, "/" + function); // Each client has been given one.
        using var request = new HttpRequestMessage(new HttpMethod(method), address) { Content = new ByteArrayContent(Encoding.Latin1.GetBytes(body)) };
        request.Headers.Authorization = new AuthenticationHeaderValue("Bearer", token ?? Identity.idToken);
        request.Headers.Host = host;
        using HttpResponseMessage answer = await http.SendAsync(request);
        return ((int)answer.StatusCode, await answer.Content.ReadAsStringAsync());
    }
}
