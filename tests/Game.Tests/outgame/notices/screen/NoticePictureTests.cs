/*
 * Checks which picture a notice ends up with, by showing it in the NoticeView and reading the name
 * of the picture there. Elsewhere stands in for the network and answers with drawn pictures, other
 * bytes, redirects or "not found". A picture that is taken bears the address it was asked for,
 * even after a redirect, and any other leaves Usual in its place.
 */
using System.Net;
using SkiaSharp;
using Xunit;

/// <summary>News may bring pictures from anywhere, and not everything that lies there is one.</summary>
public sealed class NoticePictureTests : IDisposable
{
    const string Usual = "icons/news";

    readonly GameDriver _driver = GameDriver.Start("ground", server: new Elsewhere());

    public void Dispose() => _driver.Dispose();

    [Fact]
    public void Only_small_pictures_from_safe_places_are_shown()
    {
        // A redirect is judged by where it leads: the small picture is refused once the way goes
        // over plain http. The address is compared along with the result so that a failing row
        // names itself.
        foreach (
            (string address, string shown) in ((string, string)[])
                [
                    ("icons/chest", "icons/chest"),
                    ("https://pictures.example/small.png", "https://pictures.example/small.png"),
                    ("https://pictures.example/moved.png", "https://pictures.example/moved.png"),
                    ("http://pictures.example/small.png", Usual),
                    ("http://localhost:1234/small.png", Usual),
                    ("https://pictures.example/moved-to-the-open.png", Usual),
                    ("https://pictures.example/wide.png", Usual),
                    ("https://pictures.example/heavy.png", Usual),
                    ("https://pictures.example/text.png", Usual),
                    ("https://pictures.example/none.png", Usual),
                    ("", Usual),
                ]
        )
            Assert.Equal((address, shown), (address, Show(address)));
    }

    [Fact]
    public void Pictures_of_old_news_make_room_for_new_ones()
    {
        // The number makes each address a new one, while Elsewhere looks only at the path and
        // sends the same drawing. At 4 bytes a pixel each takes 1024 × 1024 × 4 = 4 MiB, so six
        // come to 24 MiB.
        for (int number = 1; number <= 6; number++)
        {
            string address = $"https://pictures.example/large.png?{number}";
            Assert.Equal(address, Show(address));
        }
    }

    string Show(string address)
    {
        NoticeView view = _driver.Find<PopupCanvasManager>().noticeView;
        view.Show(
            new()
            {
                titleKey = "news",
                iconUrl = address,
                autoCloseDuration = 0,
            },
            null,
            null
        );
        // Time for the picture to be fetched and put in place. Read earlier, the name could still
        // be that of the picture before.
        _driver.Run(1);
        return view.noticeImage.picture?.Name;
    }

    sealed class Elsewhere : HttpMessageHandler
    {
        /// <summary>
        /// Sides of 64 and 1024 are taken and 1100 is not, so the limit lies between. The heavy one
        /// is a valid picture of 8 by 8 with 1,048,576 zero bytes behind it, so only its weight can
        /// rule it out.
        /// </summary>
        protected override Task<HttpResponseMessage> SendAsync(HttpRequestMessage request, CancellationToken ct) =>
            Task.FromResult(
                request.RequestUri.AbsolutePath switch
                {
                    "/small.png" => File(Png(64)),
                    "/large.png" => File(Png(1024)),
                    "/wide.png" => File(Png(1100)),
                    "/heavy.png" => File([.. Png(8), .. new byte[1 << 20]]),
                    "/text.png" => File("a text"u8.ToArray()),
                    "/moved.png" => Move("/small.png"),
                    "/moved-to-the-open.png" => Move("http://pictures.example/small.png"),
                    _ => new(HttpStatusCode.NotFound),
                }
            );

        static HttpResponseMessage File(byte[] file) => new() { Content = new ByteArrayContent(file) };

        /// <summary>
        /// Only names the new place. The handler does not go there itself, so the game has to send
        /// a second request.
        /// </summary>
        static HttpResponseMessage Move(string to)
        {
            var answer = new HttpResponseMessage(HttpStatusCode.Found);
            answer.Headers.Location = new(to, UriKind.RelativeOrAbsolute);
            return answer;
        }

        static byte[] Png(int side)
        {
            using var drawn = new SKBitmap(side, side);
            using SKData file = drawn.Encode(SKEncodedImageFormat.Png, 100);
            return file.ToArray();
        }
    }
}
