using Varnolo.Core.Services;
using Varnolo.Match.Engine;

namespace Varnolo.Boards;

internal static class BoardsServices
{
    public static void RegisterBoard(IServiceRegistry services)
    {
        services.RegisterService(new BoardViewService(autoInitialize: true));
        services.RegisterService<IInputController>(new InputController(autoInitialize: true));
    }
}
