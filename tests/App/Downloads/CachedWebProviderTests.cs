using Storvane.App.Tests.Menu;
using Storvane.Samples.Story;
using Xunit;

namespace Storvane.App.Tests;

public sealed class CachedWebProviderTests
{
    [Fact]
    public async Task OnlyPicturesAreKeptEachOnceAndNotTooMany()
    {
        using var town = new Town(fileKey: null);
        var picture = (await Town.Load(new MenuStage.Picture(), "any"))!;
        File.WriteAllBytes(Path.Combine(town.Folder("content/pictures"), "festival.png"), picture);
        var folder = town.Folder("announcements");
        for (var number = 0; number < 40; number++)
            File.WriteAllText(Path.Combine(folder, $"{number}"), "an old one");
        var (address, asked) = (await FindAddress(), 0);
        town.Service.OnRequest = _ => asked++;

        town.Service.Fault = ServiceFault.Parse("page");
        Assert.Null(await Town.Load(new CachedWebProvider(folder), address));
        town.Service.Fault = null;
        for (var start = 0; start < 2; start++)
            Assert.Equal(picture, await Town.Load(new CachedWebProvider(folder), address));
        Assert.Equal(2, asked);
        Assert.Equal(30, Directory.GetFiles(folder).Length);

        town.Service.Fault = ServiceFault.Parse("moved");
        var newAddress = await FindAddress();
        Assert.Null(await Town.Load(new CachedWebProvider(), address));
        Assert.Equal(picture, await Town.Load(new CachedWebProvider(folder), newAddress));
        Assert.Single(new DirectoryInfo(folder).GetFiles(), file => file.Length == picture.Length);

        async Task<string> FindAddress() => (await town.Start().SignIn()).Data.Announcements[0].ImageUrl!;
    }

    [Fact]
    public async Task APathIsRelativeToTheBaseAddressAndStaysBelowIt()
    {
        using var town = new Town(fileKey: null);
        var picture = await Town.Load(new MenuStage.Picture(), "any");
        File.WriteAllBytes(Path.Combine(town.Folder("content/pictures"), "festival.png"), picture!);
        var address = (await town.Start().SignIn()).Data.Announcements[0].ImageUrl!;
        var (start, name) = (address[..address.LastIndexOf('/')], address[(address.LastIndexOf('/') + 1)..]);
        Assert.Equal(picture, await Town.Load(new CachedWebProvider { BaseAddress = new(start) }, name));
        Assert.Null(await Town.Load(new CachedWebProvider { BaseAddress = new("http://127.0.0.1/pictures/") }, address));
    }
}
