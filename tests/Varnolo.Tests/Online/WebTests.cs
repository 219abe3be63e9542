/*
 * Checks the online layer: the mime type for a file extension, the query string of a URL, and
 * requests with a token and a JSON body. The request test runs a real HttpListener on a local
 * port, answers both requests by hand and lets their callbacks add to one list. It then steps a
 * HeadlessHost until both outcomes are in.
 */
using System.Net;
using Stagix;
using Varnolo.Online.Kordal;
using Varnolo.Online.Net;
using Request = Varnolo.Online.Kordal.Request;

namespace Varnolo.Tests.Online;

public class WebTests
{
    [Theory]
    [InlineData(".PNG", "image/png")]
    [InlineData("png", "image/png")]
    [InlineData("..png", "application/octet-stream")]
    [InlineData("dll.config", "text/xml")]
    [InlineData("json", "application/octet-stream")]
    [InlineData("", "application/octet-stream")]
    public void The_mime_type_depends_on_the_file_extension(string extension, string type) => Assert.Equal(type, Mime.GetMimeType(extension));

    [Theory]
    [InlineData("http://a/b", "http://a/b?a=1%262&b=3")]
    [InlineData("http://a/b?c=0", "http://a/b?c=0&a=1%262&b=3")]
    public void A_url_keeps_its_parameters_in_order(string start, string expected)
    {
        var url = new Url(start, new Url.Parameter("a", "0"), new Url.Parameter("b", "3"));
        // Setting an existing parameter replaces its value in place, so a stays before b, and the
        // ampersand is escaped to %26.
        url.SetParameter("a", "1&2");
        Assert.Equal(expected, url.BuildUrl());
    }

    [Fact]
    public async Task A_request_sends_its_token_and_body_and_fails_on_an_http_error()
    {
        using var host = new HeadlessHost();
        using var server = new HttpListener();
        var address = $"http://localhost:{FindPort()}/";
        server.Prefixes.Add(address);
        server.Start();
        Request.SetToken("secret");
        var responses = new List<string>();
        Request.Put(address, """{"a": "b"}""").Then(responses.Add).Catch(responses.Add);
        var put = await server.GetContextAsync();
        using (var reader = new StreamReader(put.Request.InputStream))
        {
            Assert.Equal("PUT", put.Request.HttpMethod);
            Assert.Equal("Bearer secret", put.Request.Headers["Authorization"]);
            Assert.Equal("application/json; charset=utf-8", put.Request.ContentType);
            Assert.Equal("""{"a": "b"}""", await reader.ReadToEndAsync(TestContext.Current.CancellationToken));
        }
        put.Response.Close("fine"u8.ToArray(), willBlock: false);

        Request.Get(address).Then(responses.Add).Catch(responses.Add);
        var get = await server.GetContextAsync();
        get.Response.StatusCode = 500;
        get.Response.Close();
        // Waits for up to about two seconds, stepping the host while an outcome is still
        // outstanding.
        for (var i = 0; i < 200 && responses.Count < 2; i++)
        {
            await Task.Delay(10, TestContext.Current.CancellationToken);
            host.Step();
        }
        // The error with an empty body arrives as ": ". Sorting makes the check independent of
        // which outcome was added first.
        Assert.Equal([": ", "fine"], responses.Order());
    }

    private static int FindPort()
    {
        // Port 0 lets the system pick a free port, which is released on return so that the
        // HttpListener can take it.
        using var socket = new System.Net.Sockets.TcpListener(IPAddress.Loopback, 0);
        socket.Start();
        return ((IPEndPoint)socket.LocalEndpoint).Port;
    }
}
