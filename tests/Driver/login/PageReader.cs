using System.Buffers.Text;
using System.Net;
using System.Security.Cryptography;
using System.Text;
using System.Text.RegularExpressions;

/// <summary>Plays the browser, and the player who uses it.</summary>
/// <param name="way">To the server; null for the real one.</param>
/// <param name="site">What the browser says of the page that sends a form.</param>
public sealed partial class PageReader(HttpMessageHandler? way = null, string site = "same-origin") : IDisposable
{
    /// <summary>Only who knows it can redeem the code of a page that was opened with its hash.</summary>
    const string Verifier = "0123456789012345678901234567890123456789012";

    readonly HttpClient _http = new(way ?? new HttpClientHandler { AllowAutoRedirect = false })
    {
        DefaultRequestHeaders = { { "Sec-Fetch-Site", site } },
    };

    Uri? _address;

    public string Page { get; private set; } = "";

    /// <summary>The address to which the last page led; null when the page is shown again.</summary>
    public Uri? Next { get; set; }

    /// <summary>Where a game would send its player. Nobody waits at the address to which the page leads back.</summary>
    public static string DoorOf(string issuer, string client)
    {
        string challenge = Base64Url.EncodeToString(SHA256.HashData(Encoding.ASCII.GetBytes(Verifier)));
        return $"{issuer}login?client_id={client}&response_type=code&scope=openid&redirect_uri=http://127.0.0.1:1/"
            + $"&code_challenge={challenge}&code_challenge_method=S256";
    }

    public void Dispose() => _http.Dispose();

    public async Task Open(string address)
    {
        using HttpResponseMessage answer = await _http.GetAsync(address);
        _address = new(address);
        Page = await answer.Content.ReadAsStringAsync();
    }

    /// <param name="wish">Which button is pressed.</param>
    /// <param name="host">The host to which the form is sent; left out, that of the page.</param>
    public async Task Press(string wish, string name, string password, Uri? host = null)
    {
        var form = Hidden()
            .Matches(Page)
            .ToDictionary(field => field.Groups[1].Value, field => WebUtility.HtmlDecode(field.Groups[2].Value));
        form["name"] = name;
        form["password"] = password;
        form["wish"] = wish;
        using HttpResponseMessage answer = await _http.PostAsync(
            new Uri(host ?? _address, "/login"),
            new FormUrlEncodedContent(form)
        );
        Page = await answer.Content.ReadAsStringAsync();
        Next = answer.Headers.Location;
    }

    /// <summary>The proof that the game gets for the code with which the page led back.</summary>
    public async Task<string> Redeem(string client)
    {
        using HttpResponseMessage answer = await Redeem(client, _address);
        return Proof().Match(await answer.Content.ReadAsStringAsync()).Groups[1].Value;
    }

    /// <summary>What that host answers when it gets the code.</summary>
    public async Task<HttpResponseMessage> Redeem(string client, Uri host)
    {
        string code = WebUtility.UrlDecode(Next.Query.Split("code=")[1].Split('&')[0]);
        var asked = new Dictionary<string, string>
        {
            ["grant_type"] = "authorization_code",
            ["client_id"] = client,
            ["code"] = code,
            ["redirect_uri"] = Next.GetLeftPart(UriPartial.Path),
            ["code_verifier"] = Verifier,
        };
        return await _http.PostAsync(new Uri(host, "/login/token"), new FormUrlEncodedContent(asked));
    }

    [GeneratedRegex("\"id_token\": ?\"([^\"]*)\"")]
    private static partial Regex Proof();

    [GeneratedRegex("type=\"hidden\" name=\"([^\"]*)\" value=\"([^\"]*)\"")]
    private static partial Regex Hidden();
}
