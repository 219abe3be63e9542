using Varnolo.Core.Services;
using Varnolo.Match.Engine;
using Varnolo.Match.Session;

namespace Varnolo.Boards;

internal static class BoardsServices
{
    public static void RegisterBoard(IServiceRegistry services)
    {
        var boardView = new BoardViewService(autoInitialize: true);
        services.RegisterService(boardView);
        services.GetService<IBoardGameService>()!.RegisterViewService(boardView);
        services.RegisterService<IInputController>(new InputController(autoInitialize: true));
    }
}
